import { describe, expect, it } from 'vitest';
import { bottomNavigationTabs, homeLocation, selectedTab } from './tabs';

const all = ['trading', 'portfolio', 'insights', 'profile'];
const names = (configuration: Record<string, unknown>, language = 'en') =>
  bottomNavigationTabs((key) => configuration[key], language).map((tab) => tab.name);

describe('bottomNavigationTabs', () => {
  it.each<[string, Record<string, unknown>, string, readonly string[]]>([
    ['the configured order', { bottom_navigation_bar_tabs: ['insights', 'trading'] }, 'en', ['insights', 'trading']],
    ['all tabs for a name that nobody knows', { bottom_navigation_bar_tabs: ['trading', 'news'] }, 'en', all],
    ['all tabs when nothing can be read', { bottom_navigation_bar_tabs: undefined }, 'en', all],
    [
      'a tab hidden in one language',
      { bottom_navigation_bar_insights_tab_config: { forbidden: { locales: ['id'] } } },
      'id',
      ['trading', 'portfolio', 'profile'],
    ],
    ['the same tab in another', { bottom_navigation_bar_insights_tab_config: { forbidden: { locales: ['id'] } } }, 'en', all],
    ['a tab whose configuration is rubbish', { bottom_navigation_bar_insights_tab_config: { forbidden: 7 } }, 'en', all],
  ])('shows %s', (_, configuration, language, wanted) => expect(names(configuration, language)).toEqual(wanted));
});

it.each([
  ['/:accountId/portfolio/history/:orderId', 'portfolio'],
  ['/trading-accounts/:accountId/deposits', 'profile'],
  ['/trade-disabled', 'trading'],
  ['/profile-details', 'profile'],
  ['/update', undefined],
])('%s belongs to the tab %s', (template, name) => {
  expect(
    selectedTab(
      bottomNavigationTabs(() => undefined, 'en'),
      template,
    )?.name,
  ).toBe(name);
});

it.each<[string, readonly string[], string | undefined, boolean, string]>([
  ['the markets', ['insights', 'trading'], '1001', false, '/1001/markets'],
  ['the first visible tab without them', ['portfolio', 'profile'], '1001', false, '/1001/portfolio'],
  ['the accounts while trading is disabled', all, '1001', true, '/trading-accounts'],
  ['the accounts without one', all, undefined, false, '/trading-accounts'],
])('starts on %s', (_, shown, accountId, isTradingDisabled, expected) => {
  const tabs = bottomNavigationTabs((key) => (key === 'bottom_navigation_bar_tabs' ? shown : undefined), 'en');
  expect(homeLocation(tabs, accountId, isTradingDisabled)).toBe(expected);
});
