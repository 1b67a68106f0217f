import { type Decimal, round } from '../../core/decimal';
import type { L10NMessage } from '../../core/failures';
import { optionalBool, optionalList, partialList, required, requiredEnum } from '../../core/wire/json';
import { optionalDecimal, requiredDecimal } from '../../core/wire/readDecimal';
import { readMessage } from '../../core/wire/readMessage';
import { type AccountType, accountTypes } from './account';

export type AccountServerType = 'demo' | 'live';

/** An account type that the user can open, with its terms. */
export interface TradingAccountTypeData {
  readonly type: AccountType;
  readonly isDefault: boolean;
  readonly allowedLeverages: readonly number[];
  readonly defaultLeverage: number;
  /** Initial balances of a demo account; live accounts start empty. */
  readonly allowedBalances: readonly Decimal[];
  readonly defaultDeposit: Decimal | undefined;
  readonly minDeposit: Decimal | undefined;
  readonly minSpread: Decimal;
  readonly minTradeSize: Decimal;
  readonly maxTradeSize: Decimal;
}

export interface TradingAccountTypeOptions {
  readonly items: readonly TradingAccountTypeData[];
  /** Why no account can be opened. */
  readonly unavailableTradingAccountReason: L10NMessage;
}

/** Accounts start with whole amounts: the broker would drop the cents. */
const whole = (amount: Decimal): Decimal => round(amount, 0, 'down');

function readType(value: unknown): TradingAccountTypeData {
  const json = required(value, 'map', 'accountType');
  const defaultDeposit = optionalDecimal(json.defaultDeposit, 'defaultDeposit');
  return {
    type: requiredEnum(json.id ?? json.tradingAccountType, accountTypes, 'id'),
    isDefault: optionalBool(json.isDefault, 'isDefault') ?? false,
    allowedLeverages: optionalList(json.allowedLeverages, (leverage) => required(leverage, 'int', 'allowedLeverages')) ?? [],
    defaultLeverage: required(json.defaultLeverage, 'int', 'defaultLeverage'),
    allowedBalances: optionalList(json.allowedBalances, (balance) => whole(requiredDecimal(balance, 'allowedBalances'))) ?? [],
    defaultDeposit: defaultDeposit && whole(defaultDeposit),
    minDeposit: optionalDecimal(json.minDeposit, 'minDeposit'),
    minSpread: requiredDecimal(json.minSpread, 'minSpread'),
    minTradeSize: requiredDecimal(json.minTradeSize, 'minTradeSize'),
    maxTradeSize: requiredDecimal(json.maxTradeSize, 'maxTradeSize'),
  };
}

export function readTypeOptions(value: unknown): TradingAccountTypeOptions {
  const json = required(value, 'map', 'accountTypes');
  return {
    items: partialList(json.items, readType, 'items', ({ type }) => type),
    unavailableTradingAccountReason: readMessage(json.unavailableTradingAccountReason, json.unavailableTradingAccountReasonLocalization),
  };
}
