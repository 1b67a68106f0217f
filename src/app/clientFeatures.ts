import { accounts } from '../accounts/feature';
import { dedupe } from '../core/async/dedupe';
import type { Feature } from '../core/feature';
import { interest } from '../interest/feature';
import { Texts } from '../l10n/texts';
import { money } from '../money/feature';
import { news } from '../news/feature';
import { notifications } from '../notifications/feature';
import { Countries } from '../platform/countries/countries';
import { trading } from '../trading/feature';
import { verification } from '../verification/feature';
import { CampaignPageKey, campaignPage } from './entrance/campaignPage';
import { PrepareDataKey, prepareData } from './entrance/prepareData';

const shell: Feature = {
  name: 'App',
  register(container) {
    container.singleton(PrepareDataKey, () => dedupe(() => prepareData(container)));
    container.singleton(CampaignPageKey, () => () => campaignPage(container));
    // What pages want soon after the sign-in, fetched ahead of them.
    void container.get(Texts).loadRichMessages();
    container
      .get(Countries)
      .load()
      .catch(() => undefined);
  },
};

/** Their services live as long as a client is signed in and the app is open; their code is loaded then, too. */
export const clientFeatures: readonly Feature[] = [accounts, trading, verification, money, notifications, news, interest, shell];
