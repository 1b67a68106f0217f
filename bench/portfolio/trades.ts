import { openPrice, symbolNames } from '../common/wanderingPrices';

export const names = symbolNames(40);
export const tradesOfEach = 5;

/** Well below the market, so that profits keep their number of digits. */
const entry = (symbol: string): number => openPrice(names.indexOf(symbol)) - 0.02;

export const profitOf = (symbol: string, bid: string): string => ((Number(bid) - entry(symbol)) * 10_000).toFixed(2);

/** All open trades as the broker sends them. */
export const listTrades = (bids: ReadonlyMap<string, string>) =>
  names.flatMap((symbol, index) =>
    Array.from({ length: tradesOfEach }, (_, place) => ({
      ...{ Id: index * tradesOfEach + place + 1, Tm: '2026-03-02T09:30:12Z', CTm: null, Symbol: symbol, Type: 0, TradeRecordState: 0 },
      ...{ VolumeLots: 0.1, Digits: 5, Price: Number(entry(symbol).toFixed(5)), ClosePrice: null, SL: 0, TP: 0, Comment: '' },
      Profit: Number(profitOf(symbol, bids.get(symbol) ?? String(openPrice(index)))),
    })),
  );
