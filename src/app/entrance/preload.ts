import { accountInAddress } from '../../accounts/model/accountInAddress';
import { AccountSettingsService } from '../../accounts/model/accountSettingsService';
import { AccountsService } from '../../accounts/model/accountsService';
import { NamedStores } from '../../backend/storage/namedStores';
import { type Container, ServiceKey } from '../../core/container';
import { Loggers } from '../../core/log/loggers';
import { Texts } from '../../l10n/texts';
import { Analytics } from '../../platform/analytics/analytics';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { Countries } from '../../platform/countries/countries';
import { AuthService } from '../../session/model/authService';
import { recentRegistration } from '../../session/model/recentRegistration';
import { SymbolsService } from '../../trading/model/symbols/symbolsService';
import { bottomNavigationTabs, homeLocation } from '../home/tabs';
import { accountIn, isInAppLocation, PendingLink } from '../navigation/pendingLink';
import { loadAccounts } from './loadAccounts';

export const PreloadKey = new ServiceKey<() => Promise<string>>('Preload');

const tag = 'PrepareDataFetchRequested';

/**
 * Loads the user and their accounts, which every page of the signed-in area needs. Resolves with the location of the first
 * page.
 */
export async function preload(container: Container): Promise<string> {
  await loadAccounts(container);
  container.get(PendingLink).isStartOver = true;
  dropForeignLink(container);
  loadTradingData(container);
  const log = container.get(Loggers).get('flowSplash');
  const campaignPage = await findCampaignPage(container).catch((error: unknown) => {
    log.exception('The campaign is unknown', error, 'PreloadHolder');
    return undefined;
  });
  return campaignPage ?? findHome(container, container.get(AccountsService).selectedId.value);
}

/**
 * After a sign-in, the address in the browser may be that of the device's previous user. For the same user it stays: its page says
 * that the account is missing, and no other account takes its place unnoticed.
 */
function dropForeignLink(container: Container): void {
  if (!container.get(AuthService).isNewSession) return;
  const pendingLink = container.get(PendingLink);
  const { accounts, isWhole } = container.get(AccountsService);
  const id = accountIn(pendingLink.location ?? '');
  if (id !== undefined && isWhole && !accountInAddress(accounts.value, id)) pendingLink.take();
}

/** Loads the rest in the background: the instruments first, because a user may have hundreds of accounts. */
function loadTradingData(container: Container): void {
  const log = container.get(Loggers).get('flowSplash');
  container
    .get(SymbolsService)
    .load()
    .catch((error: unknown) => log.exception('Instruments cannot be loaded', error, tag));
  const settings = container.get(AccountSettingsService);
  for (const account of container.get(AccountsService).accounts.value) {
    settings.read(account).catch((error: unknown) => log.exception('Settings of an account cannot be read', error, tag));
  }
}

async function findHome(container: Container, accountId: string | undefined): Promise<string> {
  const configuration = container.get(RemoteConfiguration);
  // Trading may be disabled for single countries.
  await Promise.all([
    configuration.ready,
    container
      .get(Countries)
      .load()
      .catch(() => undefined),
  ]);
  const tabs = bottomNavigationTabs((key) => configuration.json(key), container.get(Texts).locale.value.language);
  return homeLocation(tabs, accountId, configuration.bool('disable_trading'));
}

/** First page for new users who came through a campaign. */
async function findCampaignPage(container: Container): Promise<string | undefined> {
  if (!(await recentRegistration.take(container.get(NamedStores).open('preferences')))) return undefined;
  const { deep_link_value: page } = await container.get(Analytics).attribution();
  return page && isInAppLocation(page) ? page : undefined;
}
