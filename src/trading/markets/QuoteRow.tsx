import { memo, useCallback, useRef } from 'react';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Icon } from '../../design/icons/Icon';
import { guardNew } from '../../design/layers/guardSecondTap';
import { SpokenText } from '../../design/text/SpokenText';
import { useLive } from '../../design/useLive';
import { useTexts } from '../../l10n/useTexts';
import { QuoteBook } from '../model/quotes/quoteBook';
import { MarketStatus } from '../model/symbols/marketStatus';
import type { TradingSymbol } from '../model/symbols/symbol';
import { LiveProfit } from '../pieces/LiveProfit';
import { MarketStateLine } from '../pieces/MarketStateLine';
import { SymbolIcon } from '../pieces/SymbolIcon';
import { PriceCell } from './priceCell';
import styles from './QuoteRow.module.css';

interface Props {
  readonly symbol: TradingSymbol;
  readonly isFavourite: boolean;
  /** The prices are live. */
  readonly isLive: boolean;
  /** Number of open trades in the instrument. */
  readonly tradeCount: number;
  readonly onOpen: (symbol: string) => void;
  readonly onOpenTrades: (symbol: string) => void;
}

/** One instrument. Prices are written directly into the cells, without rendering the row. */
export const QuoteRow = memo(function QuoteRow({ symbol, isFavourite, isLive, tradeCount, onOpen, onOpenTrades }: Props) {
  const { t, message } = useTexts();
  const { name } = symbol;
  const market = useValue(useService(MarketStatus).of(name));
  const isOpen = market?.isOpen ?? true;

  return (
    <div className={styles.row}>
      <button type="button" className={styles.open} onClick={() => onOpen(name)}>
        <span className={styles.icon}>
          <SymbolIcon name={name} symbol={symbol} />
          {isFavourite && <Icon name="starFilled" size={14} className={styles.star} />}
        </span>
        <strong>{name}</strong>
        <small dir="auto">{message(symbol.description)}</small>
        {market && !isOpen ? (
          <span className={styles.closed}>
            <MarketStateLine state={market} />
          </span>
        ) : (
          <Prices name={name} digits={symbol.digits} isLive={isLive} />
        )}
      </button>
      {tradeCount > 0 && (
        // They may come late, under a finger that is on its way to the instrument.
        <button ref={guardNew} type="button" className={styles.trades} onClick={() => onOpenTrades(name)}>
          <SpokenText>{`${t('portfolio_tabbar_trade')} ${name}: `}</SpokenText>
          <span className={styles.count}>
            <Icon name="portfolio" size={14} />
            {tradeCount}
          </span>
          <LiveProfit of={name} />
        </button>
      )}
    </div>
  );
});

function Prices({ name, digits, isLive }: Pick<Props, 'isLive'> & Pick<TradingSymbol, 'name' | 'digits'>) {
  const quotes = useService(QuoteBook);
  const { t, locale } = useTexts();
  const ask = useRef<HTMLSpanElement>(null);
  const subscribe = useCallback((onChange: () => void) => quotes.subscribe(name, onChange), [quotes, name]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: numbers are written as the language has them
  const begin = useCallback(
    (bid: HTMLSpanElement) => {
      const bidCell = new PriceCell(bid, digits);
      const askCell = ask.current && new PriceCell(ask.current, digits);
      return () => {
        const quote = quotes.read(name);
        bidCell.write(quote?.bid, quote?.bidMove ?? 0);
        askCell?.write(quote?.ask, quote?.askMove ?? 0);
      };
    },
    [name, digits, quotes, locale],
  );
  const bid = useLive(subscribe, begin);
  return (
    <span className={styles.prices}>
      <span>
        <SpokenText>{t('trade_buttons_sell_label')}</SpokenText>
        <span ref={bid} className={styles.price} data-stale={!isLive || undefined} />
        <SpokenText>{t('trade_buttons_buy_label')}</SpokenText>
        <span ref={ask} className={styles.price} data-stale={!isLive || undefined} />
      </span>
    </span>
  );
}
