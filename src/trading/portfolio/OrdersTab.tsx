import { useCallback, useEffect, useRef, useState } from 'react';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Copies } from '../../design/cards/Copies';
import { Skeleton } from '../../design/controls/Skeleton';
import { EmptyView } from '../../design/feedback/EmptyView';
import { PullToRefresh } from '../../design/feedback/PullToRefresh';
import { StateView } from '../../design/feedback/StateView';
import { useFocusKeeper } from '../../design/page/useFocusKeeper';
import { useTexts } from '../../l10n/useTexts';
import { OrdersStore } from '../model/ordersStore';
import { SymbolsService } from '../model/symbols/symbolsService';
import type { TradeRecord } from '../model/tradingHub';
import { MissingTrades } from '../pieces/MissingTrades';
import styles from './PortfolioLists.module.css';
import { SymbolGroupCard } from './SymbolGroupCard';

interface Props {
  readonly kind: 'trades' | 'orders';
  readonly isReadOnly: boolean;
  /** Its group is expanded and scrolled into view, once. */
  readonly symbolToShow: string | undefined;
  readonly onOpen: (record: TradeRecord) => void;
  readonly onEnd: (record: TradeRecord) => void;
  /** Opens the markets. */
  readonly onTrade: () => unknown;
}

/** Open trades or pending orders, one card per instrument. */
export function OrdersTab({ kind, symbolToShow, onTrade, ...card }: Props) {
  const { t } = useTexts();
  const orders = useService(OrdersStore);
  const symbols = useService(SymbolsService);
  const state = useValue(orders.states);
  const isLive = useValue(orders.isLive$);
  const isWhole = useValue(orders.isWhole$);
  const expansion = orders.expanded[kind];
  const expanded = useValue(expansion);
  useValue(symbols.categories);

  const list = useRef<HTMLDivElement>(null);
  /** Already open when it is first rendered: the list scrolls to it, and must not grow meanwhile. */
  const [wanted, setWanted] = useState(symbolToShow);
  const groups = state.data?.[kind];
  useEffect(() => {
    if (wanted === undefined || !groups || groups.length === 0) return;
    setWanted(undefined);
    if (!groups.some(({ symbol }) => symbol === wanted)) return;
    expansion.next(new Set([...expansion.value, wanted]));
    const element = list.current?.querySelector(`[data-symbol="${CSS.escape(wanted)}"]`);
    requestAnimationFrame(() => element?.scrollIntoView({ block: 'start', behavior: 'smooth' }));
  }, [groups, expansion, wanted]);

  const keepFocus = useFocusKeeper();

  const toggle = useCallback(
    (name: string) => {
      const next = new Set(expansion.value);
      if (!next.delete(name)) next.add(name);
      expansion.next(next);
    },
    [expansion],
  );

  return (
    <PullToRefresh onRefresh={orders.refresh}>
      {!isWhole && <MissingTrades />}
      <StateView state={state} loading={<Loading />} onRetry={orders.refresh}>
        {(data) =>
          data[kind].length > 0 ? (
            // biome-ignore lint/a11y/noStaticElementInteractions: only follows the focus of its rows
            <div
              ref={list}
              className={styles.list}
              data-stale={!isLive || undefined}
              data-whole={symbolToShow !== undefined || undefined}
              onFocus={keepFocus}
            >
              {data[kind].map((group) => (
                <SymbolGroupCard
                  key={group.symbol}
                  group={group}
                  kind={kind}
                  symbol={symbols.find(group.symbol)}
                  isExpanded={group.symbol === wanted || expanded.has(group.symbol)}
                  onToggle={toggle}
                  {...card}
                />
              ))}
            </div>
          ) : (
            isWhole && (
              <EmptyView
                icon="portfolio"
                text={t(kind === 'trades' ? 'empty_trades_list_message' : 'empty_orders_list_message')}
                action={card.isReadOnly ? undefined : { label: t('action_trading'), icon: 'markets', onPress: onTrade }}
              />
            )
          )
        }
      </StateView>
    </PullToRefresh>
  );
}

const Loading = () => (
  <div className={styles.list} aria-hidden="true">
    <Copies count={5}>
      <div className={styles.placeholder}>
        <Skeleton width={36} height={36} radius={18} />
        <span>
          <Skeleton width={70} />
          <Skeleton width={44} height={18} radius={9} />
        </span>
        <Skeleton width={80} />
      </div>
    </Copies>
  </div>
);
