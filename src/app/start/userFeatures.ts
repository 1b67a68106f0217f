import { accounts } from '../../accounts/feature';
import { dedupe } from '../../core/async/dedupe';
import type { UserFeature } from '../../core/feature';
import { PageMemory } from '../../core/state/pageMemory';
import { interest } from '../../interest/feature';
import { Texts } from '../../l10n/texts';
import { money } from '../../money/feature';
import { news } from '../../news/feature';
import { notifications } from '../../notifications/feature';
import { Countries } from '../../platform/countries/countries';
import { trading } from '../../trading/feature';
import { verification } from '../../verification/feature';
import { loadAccounts, RefreshAccountsKey } from '../entrance/loadAccounts';
import { PreloadKey, preload } from '../entrance/preload';

const shell: UserFeature = {
  name: 'App',
  register(container) {
    container.singleton(PageMemory, () => new PageMemory());
    container.singleton(PreloadKey, () => dedupe(() => preload(container)));
    container.singleton(RefreshAccountsKey, () => () => loadAccounts(container));
  },
  // Prefetched, because most pages need both.
  whenStarted(container) {
    void container.get(Texts).loadRichMessages();
    container
      .get(Countries)
      .load()
      .catch(() => undefined);
  },
};

/** Features of the user scope. Their code is loaded while the user types the access code. */
export const userFeatures: readonly UserFeature[] = [accounts, trading, verification, money, notifications, news, interest, shell];
