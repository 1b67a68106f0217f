import { asBool, asDecimal, asrDecimal, asrEnum, asrList, asrT, asrTime, asT, asTime, RequiredCastException } from '../../core/json';
import type { Quote } from './quoteBook';
import { type AccountFigures, type LiveCandle, type TradeRecord, tradeRecordStates, tradeTypes } from './tradingHub';

export function readTradeRecord(value: unknown): TradeRecord {
  const json = asrT(value, 'map', 'trade');
  const level = (key: string) => {
    const price = asDecimal(json[key], key);
    return price?.gt(0) ? price : undefined;
  };
  const comment = asT(json.Comment, 'string', 'Comment') ?? '';
  return {
    id: asrT(json.Id, 'int', 'Id'),
    openTime: asTime(json.Tm, 'Tm') ?? new Date(0),
    closeTime: asTime(json.CTm, 'CTm'),
    symbol: asrT(json.Symbol, 'string', 'Symbol'),
    type: asrEnum(json.Type, tradeTypes, 'Type'),
    state: asrEnum(json.TradeRecordState, tradeRecordStates, 'TradeRecordState'),
    volume: asrDecimal(json.VolumeLots, 'VolumeLots'),
    digits: asT(json.Digits, 'int', 'Digits'),
    price: asrDecimal(json.Price, 'Price'),
    closePrice: asDecimal(json.ClosePrice, 'ClosePrice'),
    stopLoss: level('SL'),
    takeProfit: level('TP'),
    comment: comment === 'null' ? '' : comment,
    profit: asrDecimal(json.Profit, 'Profit'),
  };
}

export function readFigures(value: unknown): AccountFigures {
  const json = asrT(value, 'map', 'figures');
  return {
    leverage: asrT(json.leverage, 'int', 'leverage'),
    balance: asrDecimal(json.balance, 'balance'),
    equity: asrDecimal(json.equity, 'equity'),
    volume: asrDecimal(json.volume, 'volume'),
    margin: asrDecimal(json.margin, 'margin'),
    marginFree: asrDecimal(json.marginFree, 'marginFree'),
    level: asrDecimal(json.level, 'level'),
    marginType: asrEnum(json.marginType, ['percent', 'currency'], 'marginType'),
    levelType: asrEnum(json.levelType, ['ok', 'marginCall', 'stopOut'], 'levelType'),
  };
}

export function readAccountFlags(value: unknown): { readonly enabled: boolean; readonly readOnly: boolean } {
  const json = asrT(value, 'map', 'account');
  const flag = (key: string): boolean => asrT(asBool(json[key], key), 'bool', key);
  return { enabled: flag('enabled'), readOnly: flag('readOnly') };
}

export function readGroup(value: unknown): { readonly currency: string; readonly marginCall: number; readonly marginStopout: number } {
  const json = asrT(value, 'map', 'group');
  return {
    currency: asT(json.currency, 'string', 'currency') ?? '',
    marginCall: asrT(json.marginCall, 'int', 'marginCall'),
    marginStopout: asrT(json.marginStopout, 'int', 'marginStopout'),
  };
}

interface Rates {
  readonly symbol: string;
  readonly period: number;
  readonly candles: readonly LiveCandle[];
}

export function readRates(value: unknown): Rates {
  const json = asrT(value, 'map', 'rates');
  return {
    symbol: asrT(json.s, 'string', 's'),
    period: asrT(json.p, 'int', 'p'),
    candles: asrList(
      json.r,
      (item) => {
        const bar = asrT(item, 'map', 'r');
        return {
          time: asrTime(bar.t, 't'),
          open: asrT(bar.o, 'number', 'o'),
          high: asrT(bar.h, 'number', 'h'),
          low: asrT(bar.l, 'number', 'l'),
          close: asrT(bar.c, 'number', 'c'),
          volume: asT(bar.v, 'number', 'v') ?? 0,
        };
      },
      'r',
    ),
  };
}

/** Thousands a second come through here: plain checks, one new object, no decimals made. */
export function readQuote(value: unknown, before: (symbol: string) => Quote | undefined): Quote {
  const {
    s: symbol,
    t,
    b: bid,
    a: ask,
  } = value as { readonly s?: unknown; readonly t?: unknown; readonly b?: unknown; readonly a?: unknown };
  if (typeof symbol !== 'string' || typeof t !== 'string' || !isPrice(bid) || !isPrice(ask)) {
    throw new RequiredCastException('A quote without its instrument, time or prices');
  }
  const last = before(symbol);
  return {
    symbol,
    bid,
    ask,
    time: Date.parse(t),
    bidMove: last ? moveOf(last.bid, bid) : 0,
    askMove: last ? moveOf(last.ask, ask) : 0,
  };
}

const isPrice = (value: unknown): value is string => typeof value === 'string' && /^\d{1,15}(\.\d{1,15})?$/.test(value);

/** Against the price before: only their order is asked, so binary numbers do. */
const moveOf = (before: string, now: string): -1 | 0 | 1 => (before === now ? 0 : (Math.sign(Number(now) - Number(before)) as -1 | 0 | 1));
