import { routes } from '../../core/routing/routes';
import { isObject } from '../../core/wire/json';
import type { IconName } from '../../design/icons/Icon';
import type { MessageKey } from '../../l10n/texts';

/** Name in the remote configuration. */
type TabName = 'trading' | 'portfolio' | 'insights' | 'profile';

export interface BottomNavBarTab {
  readonly name: TabName;
  readonly icon: IconName;
  readonly label: MessageKey;
  readonly path: string;
  /** Additional pages of the tab, whose addresses start differently. */
  readonly others?: string;
}

const tabs: readonly BottomNavBarTab[] = [
  {
    name: 'trading',
    icon: 'markets',
    label: 'home_navigation_markets',
    path: routes.markets.template,
    others: routes.tradeDisabled.template,
  },
  { name: 'portfolio', icon: 'portfolio', label: 'home_navigation_portfolio', path: routes.portfolio.template },
  { name: 'insights', icon: 'insights', label: 'home_navigation_insights', path: routes.insights.template },
  {
    name: 'profile',
    icon: 'profile',
    label: 'apptype_home_navigation_profile',
    path: routes.tradingAccounts.template,
    others: routes.profileDetails.template,
  },
];

type ReadJson = (key: 'bottom_navigation_bar_tabs' | `bottom_navigation_bar_${TabName}_tab_config`) => unknown;

/** Languages in which a tab is hidden. An unreadable configuration hides nothing. */
function forbiddenLanguages(config: unknown): readonly unknown[] {
  const forbidden = isObject(config) ? config.forbidden : undefined;
  const locales = isObject(forbidden) ? forbidden.locales : undefined;
  return Array.isArray(locales) ? locales : [];
}

/** Tabs in the configured order; all of them if the configuration is unreadable. */
export function bottomNavigationTabs(readJson: ReadJson, language: string): readonly BottomNavBarTab[] {
  const names = readJson('bottom_navigation_bar_tabs');
  const wanted = Array.isArray(names) ? names.map((name) => tabs.find((tab) => tab.name === name)) : [];
  const ordered = wanted.filter((tab) => tab !== undefined);
  const shown = ordered.length > 0 && ordered.length === wanted.length ? ordered : tabs;
  return shown.filter((tab) => !forbiddenLanguages(readJson(`bottom_navigation_bar_${tab.name}_tab_config`)).includes(language));
}

/** First page of a tab. */
export function tabLocation({ name, path }: BottomNavBarTab, accountId: string): string {
  if (name === 'trading') return routes.markets.location({ accountId });
  return name === 'portfolio' ? routes.portfolio.location({ accountId }) : path;
}

/** First page after the start: the markets, unless they are hidden or trading is disabled. */
export function homeLocation(shown: readonly BottomNavBarTab[], accountId: string | undefined, isTradingDisabled: boolean): string {
  const tab = shown.find(({ name }) => name === 'trading') ?? shown[0];
  if (accountId === undefined || isTradingDisabled || !tab) return routes.tradingAccounts.location();
  return tabLocation(tab, accountId);
}

/** The tab of the current page; undefined for pages outside the tabs. */
export function selectedTab(shown: readonly BottomNavBarTab[], template: string | undefined): BottomNavBarTab | undefined {
  if (!template) return shown[0];
  return shown.find(({ path, others }) => template.startsWith(path) || (others && template.startsWith(others)));
}
