import { useCallback, useEffect } from 'react';
import { AccountsService } from '../../accounts/model/accountsService';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { noAccount, routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { PageMemory } from '../../core/state/pageMemory';
import { useHolder, useHolderState, useValue } from '../../core/state/useHolder';
import { PillTabBar } from '../../design/controls/PillTabBar';
import { PillTabBarSkeleton } from '../../design/controls/PillTabBarSkeleton';
import { EmptyView } from '../../design/feedback/EmptyView';
import { ErrorView } from '../../design/feedback/ErrorView';
import { PullToRefresh } from '../../design/feedback/PullToRefresh';
import { StateView } from '../../design/feedback/StateView';
import { useFocusKeeper } from '../../design/page/useFocusKeeper';
import { plainText, type TaggedNode, taggedNodes } from '../../design/text/taggedNodes';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { whenIdle } from '../../platform/whenIdle';
import { CandleChartRepository } from '../charts/model/candleChartRepository';
import { OrdersStore } from '../model/ordersStore';
import { SymbolsService } from '../model/symbols/symbolsService';
import { AccountFrame } from '../pieces/AccountFrame';
import styles from './MarketsPage.module.css';
import { favouritesId, type MarketsData, MarketsHolder } from './marketsHolder';
import { QuoteList } from './QuoteList';
import { QuoteListSkeleton } from './QuoteListSkeleton';

export function MarketsPage() {
  const accounts = useService(AccountsService);
  const symbols = useService(SymbolsService);
  const loggers = useService(Loggers);
  const analytics = useService(Analytics);
  const navigation = useService(NavigationKey);
  const charts = useService(CandleChartRepository);
  const portfolio = useValue(useService(OrdersStore).states).data;
  const account = useValue(accounts.active);
  const accountId = account?.id ?? noAccount;

  const keepFocus = useFocusKeeper();
  const memory = useService(PageMemory);
  const { t, message } = useTexts();
  const holder = useHolder(() => new MarketsHolder({ symbols, accounts, memory, log: loggers.get('flowTrading') }));
  const state = useHolderState(holder);
  const favouritesFailure = useValue(symbols.favouritesFailure);
  const reload = (): Promise<void> => holder.add({ type: 'LoadMarketsScreenEvent', isForced: true });

  useEffect(() => {
    // Prefetches the code of an instrument and its chart.
    whenIdle()
      .then(() => Promise.all([import('../instrument/InstrumentPage'), import('../charts/ChartView')]))
      .catch(() => undefined);
  }, []);

  const open = useCallback(
    (symbolName: string) => {
      analytics.logEvent('trading_symbol_list_symbol_name', { symbol: symbolName });
      const symbol = symbols.find(symbolName);
      if (symbol) void charts.prefetch(accountId, symbol);
      void navigation.push(routes.terminal.location({ accountId, symbolName }));
    },
    [analytics, symbols, charts, navigation, accountId],
  );
  const openTrades = useCallback(
    (symbolToShow: string) => void navigation.push(routes.portfolio.location({ accountId, symbolToShow })),
    [navigation, accountId],
  );
  const toggleFavourite = useCallback((symbol: string) => void holder.add({ type: 'ToggleFavoriteQuoteItemEvent', symbol }), [holder]);

  const list = ({ symbols: listed, selectedId, favourites }: MarketsData) =>
    listed.length > 0 ? (
      <QuoteList
        key={selectedId}
        symbols={listed}
        favourites={favourites}
        trades={portfolio?.trades ?? []}
        onOpen={open}
        onOpenTrades={openTrades}
        onToggleFavourite={toggleFavourite}
      />
    ) : selectedId === favouritesId && favouritesFailure ? (
      <ErrorView failure={favouritesFailure} onRetry={() => symbols.reloadFavourites()} />
    ) : selectedId === favouritesId ? (
      <NoFavourites />
    ) : (
      <EmptyView title={t('markets_empty')} />
    );

  return (
    <AccountFrame
      title={t('home_navigation_markets')}
      tabs={
        state.data ? (
          <PillTabBar
            tabs={state.data.tabs.map(({ id, title }) => ({
              value: id,
              label: message(title),
              icon: id === favouritesId ? 'starFilled' : undefined,
            }))}
            selected={state.data.selectedId}
            onSelect={(id) => void holder.add({ type: 'SelectMarketsTabEvent', id })}
          />
        ) : (
          state.isLoading && <PillTabBarSkeleton />
        )
      }
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only follows the focus of its rows */}
      <div key={accountId} className={styles.content} data-scroll-restoration-id="markets" onFocus={keepFocus}>
        <PullToRefresh onRefresh={reload}>
          <StateView state={state} loading={<QuoteListSkeleton />} empty={<EmptyView title={t('markets_empty')} />} onRetry={reload}>
            {list}
          </StateView>
        </PullToRefresh>
      </div>
    </AccountFrame>
  );
}

/** The bold part of the text is the title. */
function NoFavourites() {
  const { t } = useTexts();
  const nodes = taggedNodes(t('markets_favorite_empty'));
  const isBold = (node: TaggedNode): boolean => typeof node !== 'string' && node.tag === 'b';
  return <EmptyView icon="star" title={plainText(nodes.filter(isBold))} text={plainText(nodes.filter((node) => !isBold(node))).trim()} />;
}
