import { countryById } from '../clients/countries';

type Value = string | number | boolean;

const prohibitedCountries = 'AF AL BB BF CA CU KP HT IR JM ML MA NI PA SN SS SY US GI CD MZ TZ HK EG PK UG KY TR AE PH MM NZ JO YE'.split(
  ' ',
);

const usual: Readonly<Record<string, Value>> = {
  has_to_register_for_pushes: true,
  push_service_transport: 'Pushy',
  news_sharing_button: true,
  zendesk_configuration: '',
  livechat_groups: '{"zh":"44","zh-hant":"44","zh-hans":"44","th":"45","ms":"43","en":"0"}',
  user_interest_enabled: true,
  user_interest_configuration: '{"countryIds":[826]}',
  prohibited_country_list: JSON.stringify(prohibitedCountries),
  is_legacy_registration: false,
  has_to_bind_cor_to_phone_code: true,
  show_legacy_start_page: true,
  bottom_navigation_bar_tabs: '["trading","portfolio","insights","profile"]',
  bottom_navigation_bar_trading_tab_config: '{}',
  bottom_navigation_bar_portfolio_tab_config: '{}',
  bottom_navigation_bar_insights_tab_config: '{}',
  bottom_navigation_bar_profile_tab_config: '{}',
  force_deposit_kyc: '["CN"]',
  forbidden_deposit_category_ids: '[]',
  disable_trading: false,
  malaysia_discontinue_banner_enabled: false,
  idempotent_payments: true,
};

const types = { string: 'STRING', number: 'NUMBER', boolean: 'BOOLEAN' } as const;

/** Current values: the defaults, changed by the switches. */
export function configurationValues(changes: Readonly<Record<string, unknown>>): Record<string, Value> {
  return { ...usual, ...(changes as Record<string, Value>) };
}

export function configurationJson(changes: Readonly<Record<string, unknown>>): object {
  // Sent with the settings of a device.
  const { api: _, ...values } = configurationValues(changes);
  const entries = Object.entries(values);
  return {
    value: Object.fromEntries(entries.map(([key, value]) => [key, { value, valueType: types[typeof value as keyof typeof types] }])),
  };
}

/** Validates a switch's value; lists and objects are sent as JSON strings. Undefined = invalid. */
export function configurationChange(key: string, value: unknown): Value | undefined {
  if (key !== 'api' && !Object.hasOwn(usual, key)) return undefined;
  if (typeof value === 'object' && value !== null) return JSON.stringify(value);
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean' ? value : undefined;
}

export function isProhibited(countryId: number, changes: Readonly<Record<string, unknown>>): boolean {
  const country = countryById(countryId);
  return (
    country !== undefined &&
    (country.isBlocked || String(configurationValues(changes).prohibited_country_list).includes(`"${country.shortCode}"`))
  );
}
