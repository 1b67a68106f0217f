import type { AccountFigures } from '../../accounts/model/account';
import { zero } from '../../core/decimal';
import {
  optional,
  optionalBool,
  optionalTime,
  type PartialList,
  partialList,
  RequiredCastException,
  readableList,
  required,
  requiredEnum,
  requiredTime,
} from '../../core/wire/json';
import { optionalDecimal, requiredDecimal } from '../../core/wire/readDecimal';
import { sideOf } from './orderRules';
import type { Quote } from './quotes/quoteBook';
import { isQuoteRecord } from './quotes/quoteRecord';
import { readDigits } from './symbols/readDigits';
import { type LiveCandle, type TradeRecord, tradeRecordStates, tradeTypes } from './tradingHub';

export function readTradeRecord(value: unknown): TradeRecord {
  const json = required(value, 'map', 'trade');
  const level = (key: string) => {
    const price = optionalDecimal(json[key], key);
    return price?.gt(0) ? price : undefined;
  };
  const comment = optional(json.Comment, 'string', 'Comment') ?? '';
  const type = requiredEnum(json.Type, tradeTypes, 'Type');
  return {
    id: required(json.Id, 'int', 'Id'),
    openTime: optionalTime(json.Tm, 'Tm') ?? new Date(0),
    closeTime: optionalTime(json.CTm, 'CTm'),
    // Deposits and credits have none.
    symbol: sideOf(type) ? required(json.Symbol, 'string', 'Symbol') : '',
    type,
    state: requiredEnum(json.TradeRecordState, tradeRecordStates, 'TradeRecordState'),
    volume: requiredDecimal(json.VolumeLots, 'VolumeLots'),
    digits: readDigits(json.Digits, 'Digits'),
    price: requiredDecimal(json.Price, 'Price'),
    closePrice: optionalDecimal(json.ClosePrice, 'ClosePrice'),
    stopLoss: level('SL'),
    takeProfit: level('TP'),
    comment: comment === 'null' ? '' : comment,
    profit: requiredDecimal(json.Profit, 'Profit'),
  };
}

export const readTrades = (value: unknown): PartialList<TradeRecord> => partialList(value, readTradeRecord, 'orders');

export function readFigures(value: unknown): AccountFigures {
  const json = required(value, 'map', 'figures');
  return {
    leverage: optional(json.leverage, 'number', 'leverage'),
    balance: requiredDecimal(json.balance, 'balance'),
    equity: requiredDecimal(json.equity, 'equity'),
    volume: optionalDecimal(json.volume, 'volume') ?? zero,
    marginFree: requiredDecimal(json.marginFree, 'marginFree'),
  };
}

export function readAccountFlags(value: unknown): { readonly enabled: boolean; readonly readOnly: boolean } {
  const json = required(value, 'map', 'account');
  const flag = (key: string): boolean => required(optionalBool(json[key], key), 'bool', key);
  return { enabled: flag('enabled'), readOnly: flag('readOnly') };
}

interface CandleUpdate {
  readonly symbol: string;
  readonly period: number;
  readonly candles: readonly LiveCandle[];
}

export function readCandles(value: unknown): CandleUpdate {
  const json = required(value, 'map', 'rates');
  return {
    symbol: required(json.s, 'string', 's'),
    period: required(json.p, 'int', 'p'),
    candles: readableList(
      json.r,
      (item) => {
        const bar = required(item, 'map', 'r');
        return {
          time: requiredTime(bar.t, 't'),
          open: required(bar.o, 'number', 'o'),
          high: required(bar.h, 'number', 'h'),
          low: required(bar.l, 'number', 'l'),
          close: required(bar.c, 'number', 'c'),
          volume: optional(bar.v, 'number', 'v') ?? 0,
        };
      },
      'r',
    ),
  };
}

/** Runs thousands of times a second: only simple checks, one object and no decimals. */
export function readQuote(value: unknown, before: (symbol: string) => Quote | undefined): Quote {
  if (!isQuoteRecord(value)) throw new RequiredCastException('A quote without its instrument, time or prices');
  const { s: symbol, t, b: bid, a: ask } = value;
  const last = before(symbol);
  return {
    symbol,
    bid,
    ask,
    time: timeOf(t),
    bidMove: last ? moveOf(last.bid, bid) : 0,
    askMove: last ? moveOf(last.ask, ask) : 0,
  };
}

let lastTime = { text: '', value: 0 };

/** Cached: all quotes of a message have the same time, and parsing it is the slowest part. */
function timeOf(text: string): number {
  if (text !== lastTime.text) lastTime = { text, value: Date.parse(text) };
  return lastTime.value;
}

/** Direction of the price. Only the order matters, so floats and, for equal lengths, strings are sufficient. */
function moveOf(before: string, now: string): -1 | 0 | 1 {
  if (before === now) return 0;
  if (before.length === now.length) return now > before ? 1 : -1;
  return Math.sign(Number(now) - Number(before)) as -1 | 0 | 1;
}
