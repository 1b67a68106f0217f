import { type Decimal, zero } from '../../../core/decimal';
import type { L10NMessage } from '../../../core/failures';
import {
  enumOrFirst,
  type JsonObject,
  optional,
  optionalList,
  optionalTime,
  RequiredCastException,
  required,
} from '../../../core/wire/json';
import { optionalCurrencyCode } from '../../../core/wire/readCurrencyCode';
import { optionalDecimal } from '../../../core/wire/readDecimal';
import { readMessage } from '../../../core/wire/readMessage';
import { type Conversion, type CurrencyPair, pairIn } from './conversion';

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
  readonly description: L10NMessage;
  /** Currency of its prices; undefined if the broker does not tell. */
  readonly currency: string | undefined;
  /** Its currencies, if it is a currency pair. */
  readonly pair: CurrencyPair | undefined;
  /** From its currency to the account's. Without it, only the broker knows what a trade is worth. */
  readonly conversion: Conversion | undefined;
  readonly iconUrl: string | undefined;
  readonly digits: number;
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
  readonly swapLong: Decimal | undefined;
  readonly swapShort: Decimal | undefined;
}

export interface SymbolCategory {
  readonly id: number;
  readonly title: L10NMessage;
  readonly symbols: readonly TradingSymbol[];
}

/** The key is required, but its value may mean "none". */
function readSwap(json: JsonObject, key: string): Decimal | undefined {
  if (json[key] === undefined || json[key] === null) throw new RequiredCastException(`${key} is missing`);
  return optionalDecimal(json[key], key);
}

export function readSymbol(value: unknown): TradingSymbol {
  const json = required(value, 'map', 'symbol');
  const amount = (key: string): Decimal | undefined => optionalDecimal(json[key], key);
  const iconUrl = optional(json.iconUrl, 'string', 'iconUrl');
  const digits = optional(json.digits, 'int', 'digits');
  const name = required(json.symbolName, 'string', 'symbolName');
  const pair = pairIn(optional(json.baseSymbolName, 'string', 'baseSymbolName') ?? '') ?? pairIn(name);
  return {
    id: required(json.id, 'int', 'id'),
    name,
    description: readMessage(undefined, required(json.localization, 'map', 'localization')),
    // Brokers name instruments as they like, so the name only helps where the field is missing.
    currency: optionalCurrencyCode(json.currency) || pair?.[1],
    pair,
    conversion: undefined,
    iconUrl: iconUrl || undefined,
    digits: digits !== undefined && digits >= 0 && digits <= 15 ? digits : 1,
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
    tickSize: amount('tickSize'),
    minimumStopDistance: amount('minimumStopDistance'),
    maximumLeverage: amount('maximumLeverage'),
    swapLong: readSwap(json, 'swapLong'),
    swapShort: readSwap(json, 'swapShort'),
  };
}

/** One unreadable instrument rejects its category: a list with missing entries would mislead. */
export function readCategory(value: unknown): SymbolCategory {
  const json = required(value, 'map', 'category');
  const title = readMessage(undefined, required(json.localization, 'map', 'localization'));
  const id = required(json.id, 'int', 'id');
  try {
    return { id, title, symbols: optionalList(json.symbols, readSymbol, 'symbols') ?? [] };
  } catch {
    return { id, title, symbols: [] };
  }
}
