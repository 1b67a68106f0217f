import type { HubListeners } from '../../backend/hub/hubSocket';
import type { Logger } from '../../core/log/logger';
import { partialList } from '../../core/wire/json';
import { readAccountFlags, readCandles, readFigures, readQuote, readTrades } from './hubRecords';
import type { QuoteBook } from './quotes/quoteBook';
import type { HubEvent } from './tradingHub';

interface Sources {
  readonly accountId: string;
  /** Only the active account's prices are shown: each server has its own. */
  readonly isActive: () => boolean;
  readonly quotes: Pick<QuoteBook, 'read' | 'write'>;
  /** Called with the instruments of new quotes. */
  readonly onQuotes: (symbols: readonly string[]) => void;
  readonly emit: (event: HubEvent) => void;
  readonly log: Logger;
}

/** Reads messages of the trading server about one account and forwards them. */
export function accountListeners({ accountId, isActive, quotes, onQuotes, emit, log }: Sources): HubListeners['events'] {
  /** An unreadable message is dropped, and the connection stays. */
  const listen =
    (take: (records: readonly unknown[]) => void) =>
    (records: readonly unknown[]): void => {
      try {
        take(records);
      } catch (error) {
        log.exception('A message of the trading server cannot be read', error, 'AccountSockets');
      }
    };
  const last = (take: (record: unknown) => void) =>
    listen((records) => {
      if (records.length > 0) take(records.at(-1));
    });
  return {
    SendQuotes: listen((records) => {
      if (!isActive()) return;
      const read = partialList(records, (record) => readQuote(record, quotes.read), 'SendQuotes');
      for (const quote of read) quotes.write(quote);
      onQuotes(read.map(({ symbol }) => symbol));
    }),
    SendRates: listen((records) => {
      for (const record of records) emit({ accountId, type: 'candles', ...readCandles(record) });
    }),
    SendOrders: listen((records) => emit({ accountId, type: 'orders', orders: readTrades(records) })),
    TradeOrderAdded: listen((records) => {
      for (const order of readTrades(records)) emit({ accountId, type: 'orderAdded', order });
    }),
    TradeOrderUpdated: listen((records) => emit({ accountId, type: 'ordersUpdated', orders: readTrades(records) })),
    TradeOrderDeleted: listen((records) => {
      for (const order of readTrades(records)) emit({ accountId, type: 'orderDeleted', order });
    }),
    SendMarginUpdate: last((record) => emit({ accountId, type: 'figures', figures: readFigures(record) })),
    SendAccountUpdate: last((record) => emit({ accountId, type: 'account', ...readAccountFlags(record) })),
  };
}
