import { useEffect } from 'react';
import { useService } from '../../core/services';
import { SlidableCard } from '../../design/cards/SlidableCard';
import { useTexts } from '../../l10n/useTexts';
import type { SymbolGroup } from '../model/portfolio';
import type { TradingSymbol } from '../model/symbols/symbol';
import { TradingHubKey } from '../model/tradingHub';
import { useIsLive } from '../pieces/useIsLive';
import styles from './QuoteList.module.css';
import { QuoteRow } from './QuoteRow';

interface Props {
  readonly symbols: readonly TradingSymbol[];
  readonly favourites: readonly string[];
  /** Open trades by instrument. */
  readonly trades: readonly SymbolGroup[];
  readonly onOpen: (symbol: string) => void;
  readonly onOpenTrades: (symbol: string) => void;
  readonly onToggleFavourite: (symbol: string) => void;
}

export function QuoteList({ symbols, favourites, trades, onToggleFavourite, ...row }: Props) {
  const { t } = useTexts();
  const hub = useService(TradingHubKey);
  const isLive = useIsLive();
  const names = symbols.map(({ name }) => name).join(' ');
  useEffect(() => hub.subscribeQuotes('MarketsScreen', names ? names.split(' ') : []), [hub, names]);
  return (
    <ul className={styles.list}>
      {symbols.map((symbol) => {
        const isFavourite = favourites.includes(symbol.name);
        return (
          <li key={symbol.name} className={styles.item}>
            <SlidableCard
              actions={[
                {
                  label: `${t('markets_tabs_favorites')}: ${symbol.name}`,
                  isPressed: isFavourite,
                  icon: isFavourite ? 'starFilled' : 'star',
                  tone: 'favorite',
                  onPress: () => onToggleFavourite(symbol.name),
                },
              ]}
            >
              <QuoteRow
                {...row}
                symbol={symbol}
                isLive={isLive(symbol.name)}
                isFavourite={isFavourite}
                tradeCount={trades.find((group) => group.symbol === symbol.name)?.records.length ?? 0}
              />
            </SlidableCard>
          </li>
        );
      })}
    </ul>
  );
}
