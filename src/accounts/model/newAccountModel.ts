import type { Decimal } from '../../core/decimal';
import type { TradingAccountTypeData } from './accountTypeOptions';

/** An account type with the user's choices. Exactly what is shown will be opened. */
export interface NewAccountModel {
  readonly tradingAccountTypeData: TradingAccountTypeData;
  /** Undefined for live accounts. */
  readonly balance: Decimal | undefined;
  readonly leverage: number;
}

/** Starts with the broker's defaults, if they are valid choices. */
export function newAccountModel(data: TradingAccountTypeData): NewAccountModel {
  const { allowedBalances, defaultDeposit, allowedLeverages, defaultLeverage } = data;
  return {
    tradingAccountTypeData: data,
    balance: allowedBalances.find((balance) => defaultDeposit?.eq(balance)) ?? allowedBalances[0],
    leverage: allowedLeverages.includes(defaultLeverage) ? defaultLeverage : (allowedLeverages[0] ?? defaultLeverage),
  };
}
