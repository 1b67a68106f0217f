import { expect, it, vi } from 'vitest';
import { missingTexts, readCatalogue } from '../../scripts/catalogues';
import type { Brand } from './brand';
import { isolated } from './isolated';
import { type AppLocale, localeName, supportedLocales } from './locale';
import { placeholders } from './placeholders';
import { isPlain, namesIn } from './plainMessage';
import { Texts } from './texts';

const english: AppLocale = { language: 'en' };

async function textsIn(locale: AppLocale, brand: Brand = 'qrv', settings = {}): Promise<Texts> {
  const texts = new Texts({ fetchCatalogue: async (name) => readCatalogue(name), brand, settings });
  await texts.use(locale);
  await texts.loadRichMessages();
  return texts;
}

const keys = Object.keys(readCatalogue('en'));
const argumentsOf: Readonly<Record<string, readonly string[]>> = placeholders;

it.each(supportedLocales.map((locale) => [localeName(locale), locale] as const))(
  '%s has every text, and each can be formatted',
  async (name, locale) => {
    const catalogue = readCatalogue(name);
    expect(Object.keys(catalogue).sort()).toEqual(keys.sort());
    const texts = await textsIn(locale);
    for (const [key, names] of Object.entries(argumentsOf)) {
      const text = catalogue[key] ?? '';
      if (isPlain(text)) expect(names, key).toEqual(expect.arrayContaining(namesIn(text)));
      // Fails for plurals and selects that need another argument.
      else texts.message({ l10NKey: key, defaultValue: '', args: names.map(() => '7') });
    }
  },
);

it('knows the arguments of every text', () => {
  const catalogue = readCatalogue('en');
  const open = keys.filter((key) => !argumentsOf[key] && isPlain(catalogue[key] ?? '') && namesIn(catalogue[key] ?? '').length > 0);
  expect(open).toEqual([]);
});

it('has every text that the code uses', () => expect(missingTexts()).toEqual([]));

it('keeps the sign at the end of an English text inside Arabic ones', () => {
  const arabic = { language: 'ar', country: 'AE' };
  expect(['Forgot password?', 'Ok', 'حسنًا!'].map((text) => isolated(text, arabic))).toEqual([
    '\u2066Forgot password?\u2069',
    'Ok',
    'حسنًا!',
  ]);
});

it('inserts arguments, brand, plurals and build settings', async () => {
  const texts = await textsIn(english, 'qrv', { siteHost: '/site', clientPortalHost: 'my.example.com' });
  expect(texts.text('validation_error_min_max_restriction', { max: 10, min: '2' })).toBe('Must be between 2 and 10.');
  expect(texts.text('apptype_home_navigation_my_app')).toBe('My QRV');
  expect([0, 1, 2, 0.5].map((count) => texts.text('interest_page_trading_volume_lots', { count }))).toEqual([
    'lots',
    'lot',
    'lots',
    'lots',
  ]);
  expect(texts.text('transaction_full_profit_value', { value: '$5' })).toBe('Profit: <c>$5</c>');
  expect(texts.text('realaccount_accept')).toContain('href="/site/terms-and-conditions/"');
  expect(texts.text('trading_hint_password_info', { serverType: 'live', accountNumber: 7 })).toContain(
    '"https://my.example.com/trading/reset-mt4-password/live/7"',
  );
  expect(texts.text('bank_wire_deposit_swift_value')).toBe('');
  // The broker names the address of its terms, and nobody may accept them unread.
  expect((await textsIn(english)).text('apptype_realaccount_accept')).toMatch(/confirm your agreement with <link href="">Terms/);
});

it.each([
  ['vorlen', 'My Vorlen'],
  ['tessan-cn', 'My QRV'],
] as const)('inserts the name of the brand %s', async (brand, text) => {
  expect((await textsIn(english, brand)).text('apptype_home_navigation_my_app')).toBe(text);
});

it('shows the text for the server’s key, or the text that it sent', async () => {
  const texts = await textsIn({ language: 'pt', country: 'BR' });
  const show = (l10NKey: string, defaultValue: string, args?: string[]) =>
    texts.message({ l10NKey, defaultValue, ...(args ? { args } : {}) });
  expect(show('portfolio_tabbar_orders', 'Orders')).toBe(readCatalogue('pt_BR').portfolio_tabbar_orders);
  expect(show('news_category_3', 'Crypto')).toBe('Crypto');
  expect(show('constructor', 'Crypto')).toBe('Crypto');
  expect(show('client_status_4', 'Approved')).toBe('Approved');
  // Without its arguments the translation would have gaps.
  expect(show('validation_error_min_max_restriction', 'Must be between 2 and 10.')).toBe('Must be between 2 and 10.');
});

it('prefers corrected texts if their arguments match', async () => {
  const settings = { siteHost: 'www.example.com', mt4DownloadHost: 'get.example.com', mt4DemoServer: 'Demo' };
  const texts = await textsIn(english, 'qrv', settings);
  await texts.correct(english, {
    home_navigation_markets: 'Trading',
    interest_banner_header: 'Up to {percent}%',
    interest_page_cycle: 'Round {value}',
    interest_page_tier: '{value, plural, one {# tier} other {# tiers of {number}}}',
    nonsense: 'Nonsense',
    realaccount_accept: 'Read the <LINK href="https://evil.example">terms</link>, or <link href="https://evil.example">unlock</link>.',
    mt4_app_link_android: 'https://evil.example/{server}',
  });
  expect(texts.text('home_navigation_markets')).toBe('Trading');
  expect(texts.text('interest_page_cycle', { value: 3 })).toBe('Round 3');
  expect(texts.text('interest_banner_header', { value: 5 })).toBe('Earn Up to 5% Interest');
  expect([1, 2].map((value) => texts.text('interest_page_tier', { value }))).toEqual(['1 tier', 'Tier 2']);
  expect(texts.message({ l10NKey: 'nonsense', defaultValue: 'Sense' })).toBe('Sense');
  // Links lead where the built-in text leads.
  expect(texts.text('realaccount_accept')).toBe(
    'Read the <link href="https://www.example.com/terms-and-conditions/">terms</link>, or unlock</link>.',
  );
  expect(texts.text('mt4_app_link_android', { server: 7 })).toContain('https://get.example.com/');

  await texts.correct({ language: 'th' }, { home_navigation_markets: 'ตลาด' });
  expect(texts.text('home_navigation_markets')).toBe('Trading');

  // While the formatter cannot be loaded.
  const plain = new Texts({ fetchCatalogue: async (name) => readCatalogue(name), brand: 'qrv', settings: {} });
  vi.spyOn(plain, 'loadRichMessages').mockResolvedValue();
  await plain.use(english);
  await plain.correct(english, { start_started: "It''s '{'new'}'" });
  expect(plain.text('start_started')).toBe('Get started');
});
