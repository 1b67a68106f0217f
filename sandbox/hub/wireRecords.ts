import { isoTime } from '../isoTime';
import { isTrade, type Trade, type TradingAccount } from '../market/accounts';
import type { Candle } from '../market/candles';
import type { Quote } from '../market/feed';
import { type Figures, marginCallLevel, stopOutLevel } from '../market/figures';
import type { Instrument } from '../market/instruments';
import type { Market } from '../market/market';
import { moneyText } from '../market/rates';

const round = (value: number, digits: number): number => Number(value.toFixed(digits));

/** The trading server knows no archive: such an account is read-only to it. */
export function accountJson({ id, enabled, readOnly, isArchived }: TradingAccount, name: string): object {
  return { id: Number(id), name, enabled, readOnly: readOnly || isArchived };
}

export function groupJson({ group, currency }: TradingAccount): object {
  return { name: group, currency, marginCall: marginCallLevel, marginStopout: stopOutLevel };
}

export function marginJson({ leverage, currency }: TradingAccount, figures: Figures): object {
  const { balance, equity, volume, margin, free, level, levelType } = figures;
  return {
    leverage,
    balance: moneyText(balance, currency),
    equity: moneyText(equity, currency),
    volume: volume.toFixed(2),
    margin: moneyText(margin, currency),
    marginFree: moneyText(free, currency),
    level: level.eq(0) ? '0' : level.toFixed(2),
    marginType: 0,
    levelType,
  };
}

export function quoteJson({ name, digits }: Instrument, { second, bid, ask }: Quote): object {
  return { s: name, t: isoTime(second * 1000), b: bid.toFixed(digits), a: ask.toFixed(digits), d: digits };
}

export function candleJson({ digits }: Instrument, { start, o, h, l, c, volume }: Candle): object {
  return { t: isoTime(start * 1000), o: round(o, digits), h: round(h, digits), l: round(l, digits), c: round(c, digits), v: volume };
}

export function tradeJson(trade: Trade, market: Market): object {
  const digits = market.find(trade.symbol)?.digits ?? null;
  const isRunning = isTrade(trade) && trade.closedAt === undefined;
  return {
    Id: trade.id,
    Tm: isoTime(trade.openedAt),
    CTm: trade.closedAt === undefined ? null : isoTime(trade.closedAt),
    Symbol: trade.symbol,
    Type: trade.type,
    TradeRecordState: trade.state,
    VolumeLots: trade.lots.toNumber(),
    Digits: digits,
    Price: trade.price.toNumber(),
    ClosePrice: trade.closePrice?.toFixed(digits ?? 2) ?? null,
    SL: trade.stopLoss.toNumber(),
    TP: trade.takeProfit.toNumber(),
    Comment: trade.comment,
    Profit: (isRunning ? market.profit(trade) : trade.profit).toNumber(),
  };
}

export function hoursJson(instrument: Instrument, market: Market): object {
  const { opening, closing } = market.sessions.next(instrument);
  return {
    id: instrument.id,
    name: instrument.name,
    marketOpenFrom: isoTime(opening * 1000),
    marketOpenTo: isoTime(closing * 1000),
    tradeMode: market.sessions.tradeMode(instrument),
  };
}
