const prohibited = 'AF AL BB BF CA CU KP HT IR JM ML MA NI PA SN SS SY US GI CD MZ TZ HK EG PK UG KY TR AE PH MM NZ JO YE'.split(' ');

/** Defaults until the broker has answered. */
export const switches = {
  has_to_register_for_pushes: true,
  news_sharing_button: true,
  user_interest_enabled: false,
  is_legacy_registration: true,
  show_legacy_start_page: true,
  has_to_bind_cor_to_phone_code: true,
  disable_trading: false,
  malaysia_discontinue_banner_enabled: false,
  idempotent_payments: false,
} as const;

export const texts = {
  push_service_transport: 'Pushy',
} as const;

/** Lists and maps, sent as JSON strings. */
export const structures = {
  zendesk_configuration: [],
  user_interest_configuration: { countryIds: [] },
  prohibited_country_list: prohibited,
  livechat_groups: { zh: '44', 'zh-hant': '44', 'zh-hans': '44', th: '45', ms: '43', en: '0' },
  bottom_navigation_bar_tabs: ['trading', 'portfolio', 'insights', 'profile'],
  bottom_navigation_bar_trading_tab_config: {},
  bottom_navigation_bar_portfolio_tab_config: {},
  bottom_navigation_bar_insights_tab_config: {},
  bottom_navigation_bar_profile_tab_config: {},
  force_deposit_kyc: ['CN'],
  forbidden_deposit_category_ids: [],
} as const satisfies Readonly<Record<string, unknown>>;

export type SwitchKey = keyof typeof switches;
export type TextKey = keyof typeof texts;
export type StructureKey = keyof typeof structures;
