import { Big } from 'big.js';
import { isBuying, isTrade, type Trade, type TradingAccount } from './accounts';
import type { Quote } from './feed';
import type { Instrument } from './instruments';
import { currencyDigits, type Rate } from './rates';

export const marginCallLevel = 100;
export const stopOutLevel = 50;

export interface Figures {
  readonly balance: Big;
  readonly equity: Big;
  readonly margin: Big;
  readonly free: Big;
  /** Equity in percent of the margin; 0 without trades. */
  readonly level: Big;
  /** 0 ok, 1 margin call, 2 stop-out. */
  readonly levelType: 0 | 1 | 2;
  /** Lots of all open trades. */
  readonly volume: Big;
}

const zero = new Big(0);

export function profitOf(trade: Pick<Trade, 'type' | 'price' | 'lots'>, closePrice: Big, { contract }: Instrument, rate: Rate): Big {
  const difference = isBuying(trade) ? closePrice.minus(trade.price) : trade.price.minus(closePrice);
  return difference.times(trade.lots).times(contract).times(rate.times).div(rate.by).round(currencyDigits(rate.to));
}

/** What an amount in USD for one lot is for this trade, in the account's unit. */
export function chargeOf({ lots }: Pick<Trade, 'lots'>, perLot: Big, rate: Rate): Big {
  return perLot.times(lots).times(rate.times).div(rate.by).round(currencyDigits(rate.to));
}

export function marginOf({ price, lots, rate }: Pick<Trade, 'price' | 'lots' | 'rate'>, instrument: Instrument, leverage: number): Big {
  const value = price.times(lots).times(instrument.contract).times(rate.times);
  return value.div(rate.by.times(Math.min(leverage, instrument.leverage))).round(currencyDigits(rate.to));
}

export const closingPrice = (trade: Pick<Trade, 'type'>, { bid, ask }: Quote): Big => (isBuying(trade) ? bid : ask);

export function figuresOf(account: TradingAccount, profit: (trade: Trade) => Big, margin: (trade: Trade) => Big): Figures {
  const { balance } = account;
  const trades = account.open.filter(isTrade);
  const sum = (value: (trade: Trade) => Big) => trades.reduce((total, trade) => total.plus(value(trade)), zero);
  const equity = balance.plus(sum(profit));
  const used = sum(margin);
  const level = used.eq(0) ? zero : equity.div(used).times(100).round(2);
  const levelType = used.eq(0) || level.gt(marginCallLevel) ? 0 : level.gt(stopOutLevel) ? 1 : 2;
  return { balance, equity, margin: used, free: equity.minus(used), level, levelType, volume: sum(({ lots }) => lots) };
}
