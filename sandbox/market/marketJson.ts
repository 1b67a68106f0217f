import { Big } from 'big.js';
import { isoTime } from '../isoTime';
import type { Period } from './candles';
import { marginOf } from './figures';
import { categories, type Instrument, instruments } from './instruments';
import type { Market } from './market';
import { symbolJson } from './symbolJson';

function instrumentJson(market: Market, instrument: Instrument, leverage: number, origin: string): object {
  const quote = market.quote(instrument.name);
  const perLot = { price: quote.bid, lots: new Big(1), rate: market.usdRate(instrument.currency) };
  const present = {
    quote,
    ...market.before(instrument),
    marginPerLot: marginOf(perLot, instrument, leverage),
    tradeMode: market.sessions.tradeMode(instrument),
    hours: market.sessions.next(instrument),
  };
  return symbolJson(instrument, present, origin);
}

/** All instruments by category, with margins for this leverage. */
export const categoriesJson = (market: Market, leverage: number, origin: string): object[] =>
  categories.map(({ id, name, title }) => {
    const symbols = instruments
      .filter(({ category }) => category.id === id)
      .map((instrument) => instrumentJson(market, instrument, leverage, origin));
    const localization = { key: `symbols_symbol_category_${name}`, defaultValue: title, translations: { en: title } };
    return { id, localization, symbolCount: symbols.length, symbols };
  });

/** Newest first, including the running candle. */
export function historyJson(market: Market, name: string, period: Period, limit: number, offset: number): object[] {
  const instrument = market.instrument(name);
  const price = (value: number) => value.toFixed(instrument.digits);
  return market.candles(instrument, period, limit, offset).map(({ start, o, h, l, c, volume }) => ({
    timeStamp: isoTime(start * 1000).slice(0, -1),
    open: price(o),
    high: price(h),
    low: price(l),
    close: price(c),
    volume,
  }));
}
