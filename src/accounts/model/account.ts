import type { Decimal } from '../../core/decimal';
import type { L10NMessage } from '../../core/failures';
import { keysOf } from '../../core/keysOf';
import { optional, optionalBool, optionalList, required, requiredEnum } from '../../core/wire/json';
import { readCurrencyCode } from '../../core/wire/readCurrencyCode';
import { optionalDecimal } from '../../core/wire/readDecimal';
import { readMessage } from '../../core/wire/readMessage';

export const accountTypes = ['ecn', 'stp', 'mini', 'pro', 'premier', 'cent'] as const;
export type AccountType = (typeof accountTypes)[number];

const accountActions = {
  CreateDeposit: 'createDeposit',
  ChangeLeverage: 'changeLeverage',
  CreateExternalTransfer: 'createExternalTransfer',
  CreateInternalTransfer: 'createInternalTransfer',
  CreateWithdrawal: 'createWithdrawal',
} as const;
export type AccountAction = (typeof accountActions)[keyof typeof accountActions];

/** A trading account. Amounts are those of the last request; the live ones are in `AccountsService.figures`. */
export interface TradingAccount {
  /** Used in addresses, at the trading hub and as storage key. */
  readonly id: string;
  /** Login on the trading server; used in money requests. */
  readonly number: string;
  readonly currency: string;
  readonly group: string;
  /** Undefined for a type that the app does not know. */
  readonly type: AccountType | undefined;
  /** The broker's name for such a type. */
  readonly typeName?: string;
  readonly serverId: string;
  readonly serverName: L10NMessage;
  readonly isDemo: boolean;
  /** What the broker currently allows. */
  readonly actions: readonly AccountAction[];
  readonly enabled: boolean;
  readonly readOnly: boolean;
  readonly isArchived: boolean;
  readonly leverage: number | undefined;
  /** In the account's unit: cents for a cent account. */
  readonly balance: Decimal | undefined;
  readonly equity: Decimal | undefined;
  readonly freeMargin: Decimal | undefined;
}

/** Live amounts from the trading server. */
export interface AccountFigures {
  readonly leverage: number | undefined;
  readonly balance: Decimal;
  readonly equity: Decimal;
  readonly volume: Decimal;
  readonly marginFree: Decimal;
}

/** Messages of the trading server about an account. */
export type AccountEvent = { readonly accountId: string } & (
  | { readonly type: 'figures'; readonly figures: AccountFigures }
  | { readonly type: 'account'; readonly enabled: boolean; readonly readOnly: boolean }
);

type AccountAmounts = Pick<TradingAccount, 'leverage' | 'balance' | 'equity' | 'freeMargin'>;

type AccountStatus = 'archived' | 'readOnly' | 'enabled' | 'disabled';

export const accountStatus = ({ isArchived, readOnly, enabled }: TradingAccount): AccountStatus =>
  isArchived ? 'archived' : readOnly ? 'readOnly' : enabled ? 'enabled' : 'disabled';

/** An account or wallet, as far as its amounts need it: they are in its currency, or in cents. */
export interface MoneyUnit {
  readonly currency: string;
  readonly type?: AccountType | undefined;
}

/** Currency code for amounts of the account, or the sign of cents. */
export const currencySign = ({ currency, type }: MoneyUnit): string => (type === 'cent' ? '¢' : currency);

/** Unit of the account in words. */
export const currencyWord = ({ currency, type }: MoneyUnit): string => (type === 'cent' ? 'CENT' : currency);

/** Live amounts if there are any, else those of the account list. */
export const accountAmounts = (account: TradingAccount, figures: AccountFigures | undefined): AccountAmounts =>
  figures
    ? { leverage: figures.leverage ?? account.leverage, balance: figures.balance, equity: figures.equity, freeMargin: figures.marginFree }
    : account;

const readText = (value: unknown, method: string): string =>
  typeof value === 'number' && Number.isFinite(value) ? String(value) : required(value, 'string', method);

export function readAccount(value: unknown): TradingAccount {
  const json = required(value, 'map', 'account');
  const type = accountTypes[required(json.tradingAccountType, 'int', 'tradingAccountType')];
  const actions = optionalList(json.actions, (action) => optional(action, 'map', 'actions')) ?? [];
  return {
    id: readText(json.id, 'id'),
    number: readText(json.tradingAccountNumber, 'tradingAccountNumber'),
    currency: readCurrencyCode(json.currency),
    group: required(json.group, 'string', 'group'),
    type,
    ...(!type && { typeName: required(json.tradingAccountTypeName, 'string', 'tradingAccountTypeName') }),
    serverId: readText(json.serverId, 'serverId'),
    serverName: readMessage(json.serverName, json.serverNameLocalization),
    isDemo: requiredEnum(json.serverType, ['demo', 'live'], 'serverType') === 'demo',
    actions: actions.flatMap((action) => {
      const known = keysOf(accountActions).find((name) => name === action?.name);
      return known && optionalBool(action?.enabled, 'enabled') ? [accountActions[known]] : [];
    }),
    enabled: required(json.enabled, 'bool', 'enabled'),
    isArchived: optionalBool(json.isArchived, 'isArchived') ?? false,
    readOnly: optionalBool(json.readOnly, 'readOnly') ?? false,
    leverage: optional(json.leverage, 'number', 'leverage'),
    freeMargin: optionalDecimal(json.freeMargin, 'freeMargin'),
    balance: optionalDecimal(json.balance, 'balance'),
    equity: optionalDecimal(json.equity, 'equity'),
  };
}
