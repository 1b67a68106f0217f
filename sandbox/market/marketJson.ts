import { Big } from 'big.js';
import { isoTime } from '../isoTime';
import type { TradingAccount } from './accounts';
import type { Period } from './candles';
import { marginOf } from './figures';
import { categories, type Instrument } from './instruments';
import type { Market } from './market';
import { symbolJson } from './symbolJson';

type AccountTerms = Pick<TradingAccount, 'leverage' | 'currency'>;

function instrumentJson(market: Market, instrument: Instrument, { leverage, currency }: AccountTerms, origin: string): object {
  const quote = market.quote(instrument.name);
  const perLot = { price: quote.bid, lots: new Big(1), rate: market.rate(instrument.currency, currency) };
  const present = {
    quote,
    ...market.before(instrument),
    marginPerLot: marginOf(perLot, instrument, leverage),
    tradeMode: market.sessions.tradeMode(instrument),
    hours: market.sessions.next(instrument),
  };
  return symbolJson(instrument, present, origin);
}

/** All instruments by category, with margins for such an account. */
export const categoriesJson = (market: Market, terms: AccountTerms, origin: string): object[] =>
  categories.map(({ id, name, title }) => {
    const symbols = market.instruments
      .filter(({ category }) => category.id === id)
      .map((instrument) => instrumentJson(market, instrument, terms, origin));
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
