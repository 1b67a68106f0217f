import type { Decimal } from '../../core/decimal';
import type { TradingAccountTypeData } from './accountTypeOptions';

/** A kind of account with what the client chose for it: what is shown is what is opened. */
export interface NewAccountModel {
  readonly tradingAccountTypeData: TradingAccountTypeData;
  /** None for live accounts. */
  readonly balance: Decimal | undefined;
  readonly leverage: number;
}

/** Begins with the broker's proposals, as far as they can be chosen at all. */
export function newAccountModel(data: TradingAccountTypeData): NewAccountModel {
  const { allowedBalances, defaultDeposit, allowedLeverages, defaultLeverage } = data;
  return {
    tradingAccountTypeData: data,
    balance: allowedBalances.find((balance) => defaultDeposit?.eq(balance)) ?? allowedBalances[0],
    leverage: allowedLeverages.includes(defaultLeverage) ? defaultLeverage : (allowedLeverages[0] ?? defaultLeverage),
  };
}
