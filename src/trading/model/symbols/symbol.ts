import { type Decimal, digitsOf, zero } from '../../../core/decimal';
import type { L10NMessage } from '../../../core/failures';
import { enumOrFirst, optional, optionalTime, type PartialList, partialList, required } from '../../../core/wire/json';
import { optionalCurrencyCode } from '../../../core/wire/readCurrencyCode';
import { optionalDecimal } from '../../../core/wire/readDecimal';
import { readMessage } from '../../../core/wire/readMessage';
import { type Conversion, type CurrencyPair, pairIn } from './conversion';
import { readDigits } from './readDigits';

/** `no`: no trading, `close`: open trades can only be closed. */
export const tradeModes = ['no', 'close', 'full'] as const;
export type TradeMode = (typeof tradeModes)[number];

/** Next opening and closing of an instrument. */
export interface MarketHours {
  readonly name: string;
  readonly tradeMode: TradeMode;
  readonly marketOpenFrom: Date;
  readonly marketOpenTo: Date;
}

/** A tradable instrument. Its live price is in `QuoteBook`. */
export interface TradingSymbol extends MarketHours {
  readonly id: number;
  /** Its name without what the broker adds: `EURUSD` for `EURUSDm`. Icons follow it. */
  readonly baseName: string;
  readonly description: L10NMessage;
  /** Currency of its prices; undefined if the broker does not tell. */
  readonly currency: string | undefined;
  /** Its currencies, if it is a currency pair. */
  readonly pair: CurrencyPair | undefined;
  /** From its currency to the account's. Without it, only the broker knows what a trade is worth. */
  readonly conversion: Conversion | undefined;
  readonly iconUrl: string | undefined;
  readonly digits: number;
  /** The broker has not sent the digits. They are good enough to show prices, but not for an order. */
  readonly areDigitsGuessed?: boolean;
  /** Prices at the time of the request. */
  readonly lastBid: Decimal | undefined;
  readonly lastAsk: Decimal | undefined;
  /** Positive if rising. */
  readonly lastBidChange: Decimal | undefined;
  readonly lastAskChange: Decimal | undefined;
  readonly previousClose: Decimal;
  readonly contractSize: Decimal | undefined;
  readonly lotMin: Decimal | undefined;
  readonly lotMax: Decimal | undefined;
  readonly lotStep: Decimal | undefined;
  readonly tickSize: Decimal | undefined;
  /** In ticks; multiply by `tickSize` for a price. */
  readonly minimumStopDistance: Decimal | undefined;
  /** Limits the account's leverage for this instrument. */
  readonly maximumLeverage: Decimal | undefined;
}

export interface SymbolCategory {
  readonly id: number;
  readonly title: L10NMessage;
  readonly symbols: PartialList<TradingSymbol>;
}

/** Digits of prices if neither the broker nor the tick tells them. */
export const usualDigits = 5;

export function readSymbol(value: unknown): TradingSymbol {
  const json = required(value, 'map', 'symbol');
  const amount = (key: string): Decimal | undefined => optionalDecimal(json[key], key);
  const iconUrl = optional(json.iconUrl, 'string', 'iconUrl');
  const digits = readDigits(json.digits, 'digits');
  const tickSize = amount('tickSize');
  const name = required(json.symbolName, 'string', 'symbolName');
  const baseName = optional(json.baseSymbolName, 'string', 'baseSymbolName') || name;
  const pair = pairIn(baseName) ?? pairIn(name);
  return {
    id: required(json.id, 'int', 'id'),
    name,
    baseName,
    description: readMessage(undefined, json.localization),
    // Brokers name instruments as they like, so the name only helps where the field is missing.
    currency: optionalCurrencyCode(json.currency) || pair?.[1],
    pair,
    conversion: undefined,
    iconUrl: iconUrl || undefined,
    digits: digits ?? (tickSize ? digitsOf(tickSize) : usualDigits),
    ...(digits === undefined && { areDigitsGuessed: true }),
    lastBid: amount('lastBid'),
    lastAsk: amount('lastAsk'),
    lastBidChange: amount('lastBidChange'),
    lastAskChange: amount('lastAskChange'),
    previousClose: amount('previousClose') ?? zero,
    tradeMode: enumOrFirst(json.tradeMode ?? 0, tradeModes, 'tradeMode'),
    marketOpenFrom: optionalTime(json.marketOpenFrom, 'marketOpenFrom') ?? new Date(0),
    marketOpenTo: optionalTime(json.marketOpenTo, 'marketOpenTo') ?? new Date(0),
    contractSize: amount('contractSize'),
    lotMin: amount('lotMin'),
    lotMax: amount('lotMax'),
    lotStep: amount('lotStep'),
    tickSize,
    minimumStopDistance: amount('minimumStopDistance'),
    maximumLeverage: amount('maximumLeverage'),
  };
}

export function readCategory(value: unknown): SymbolCategory {
  const json = required(value, 'map', 'category');
  return {
    id: required(json.id, 'int', 'id'),
    title: readMessage(undefined, required(json.localization, 'map', 'localization')),
    symbols: partialList(json.symbols ?? [], readSymbol, 'symbols', ({ name }) => name),
  };
}
