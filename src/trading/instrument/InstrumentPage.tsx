import { type ComponentProps, type ReactNode, useEffect, useState } from 'react';
import { AccountLine } from '../../accounts/list/AccountLine';
import type { TradingAccount } from '../../accounts/model/account';
import { AccountsService } from '../../accounts/model/accountsService';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useCode } from '../../core/state/useCode';
import { useValue } from '../../core/state/useHolder';
import { useQuery } from '../../core/state/useQuery';
import { IconButton } from '../../design/controls/IconButton';
import { Skeleton } from '../../design/controls/Skeleton';
import { EmptyView } from '../../design/feedback/EmptyView';
import { StateView } from '../../design/feedback/StateView';
import { toasts } from '../../design/feedback/toasts';
import { PageTitle } from '../../design/page/PageTitle';
import { Screen } from '../../design/page/Screen';
import { ToastPlace } from '../../design/toastPlace/ToastPlace';
import { landscapePhone, useMedia } from '../../design/useMedia';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { ChartSkeleton } from '../charts/ChartSkeleton';
import type { ChartView } from '../charts/ChartView';
import { OrdersStore } from '../model/ordersStore';
import { pairsOf } from '../model/symbols/conversion';
import { MarketStatus } from '../model/symbols/marketStatus';
import type { TradingSymbol } from '../model/symbols/symbol';
import { SymbolsService } from '../model/symbols/symbolsService';
import { TradingHubKey } from '../model/tradingHub';
import { ConnectionBanner } from '../pieces/ConnectionBanner';
import { MarketStateLine } from '../pieces/MarketStateLine';
import { MissingTrades } from '../pieces/MissingTrades';
import { SymbolIcon } from '../pieces/SymbolIcon';
import { useIsLive } from '../pieces/useIsLive';
import styles from './InstrumentPage.module.css';
import { OpenTradesLink } from './OpenTradesLink';
import { PriceHeadline } from './PriceHeadline';
import { SpecificationSheet } from './SpecificationSheet';
import { TradingPanel } from './TradingPanel';

const loadChart = () => import('../charts/ChartView').then((module) => module.ChartView);

/** One instrument with its price, chart and trade buttons. */
export function InstrumentPage({ params: { symbolName } }: PageProps<typeof routes.terminal>) {
  const accounts = useService(AccountsService);
  const symbols = useService(SymbolsService);
  const hub = useService(TradingHubKey);
  const navigation = useService(NavigationKey);

  const { t } = useTexts();
  const account = useValue(accounts.active);
  const accountId = account?.id;
  const state = useQuery(symbols.list);
  const symbol = symbols.find(symbolName);
  const isWhole = useValue(useService(OrdersStore).isWhole$);
  const isLow = useMedia(landscapePhone);
  const isLive = useIsLive()(symbolName);
  const market = useValue(useService(MarketStatus).of(symbolName));
  const price = symbol && account && (
    <div className={styles.price}>
      <PriceHeadline symbol={symbol} isStale={!isLive && market?.isOpen !== false} />
      {!isLow && <AccountLine account={account} />}
    </div>
  );

  const conversion = symbol?.conversion;
  const isListed = symbol !== undefined;
  useEffect(
    () => (isListed ? hub.subscribeQuotes('terminal', [symbolName, ...pairsOf(conversion)]) : undefined),
    [hub, symbolName, isListed, conversion],
  );

  return (
    <Screen
      hasNoPadding
      onBack={() => navigation.pop()}
      bar={
        <Heading
          symbol={symbol}
          name={symbol || isOneWord.test(symbolName) ? symbolName : ''}
          account={isLow ? account : undefined}
          price={isLow && price}
        />
      }
      actions={
        symbol && (
          <>
            <Specification symbol={symbol} />
            <FavouriteStar name={symbolName} />
          </>
        )
      }
    >
      <div className={styles.page}>
        {account?.enabled && <ConnectionBanner />}
        <StateView state={state} loading={<Loading />} onRetry={symbols.list.load}>
          {() =>
            symbol && account && accountId !== undefined ? (
              <>
                {!isLow && price}
                <div className={styles.chart}>
                  {/* Takes its room from the chart, because trades arrive later than the page: the controls below keep their place. */}
                  <OpenTradesLink
                    symbolName={symbolName}
                    onOpen={(portfolioPageType) =>
                      void navigation.push(routes.portfolio.location({ accountId, portfolioPageType, symbolToShow: symbolName }))
                    }
                  />
                  <Chart key={accountId} accountId={accountId} symbol={symbol} />
                  <div className={styles.toasts}>
                    <ToastPlace />
                  </div>
                </div>
                {!isWhole && <MissingTrades />}
                <TradingPanel key={accountId} symbol={symbol} />
              </>
            ) : (
              <EmptyView title={t('markets_empty')} />
            )
          }
        </StateView>
      </div>
    </Screen>
  );
}

/** Loaded separately: the chart's code is as large as the rest of the page. */
function Chart(props: ComponentProps<typeof ChartView>) {
  const [code, retry] = useCode(loadChart);
  return (
    <StateView state={code} loading={<ChartSkeleton />} onRetry={retry}>
      {(Loaded) => <Loaded {...props} />}
    </StateView>
  );
}

/** The name is from the address, where anybody could write a whole sentence. */
const isOneWord = /^\S{1,20}$/;

interface HeadingProps {
  readonly symbol: TradingSymbol | undefined;
  readonly name: string;
  /** In landscape the heading also shows the account and the price. */
  readonly account: TradingAccount | undefined;
  readonly price: ReactNode;
}

function Heading({ symbol, name, account, price }: HeadingProps) {
  const { message } = useTexts();
  const market = useValue(useService(MarketStatus).of(name));
  return (
    <div className={styles.heading}>
      <SymbolIcon name={name} symbol={symbol} />
      <div className={styles.names}>
        <PageTitle>{name}</PageTitle>
        {account ? (
          <AccountLine account={account} />
        ) : (
          <p>{market ? <MarketStateLine state={market} /> : symbol && message(symbol.description)}</p>
        )}
      </div>
      {price}
    </div>
  );
}

function Specification({ symbol }: { readonly symbol: TradingSymbol }) {
  const analytics = useService(Analytics);
  const { t } = useTexts();
  const [isOpen, setOpen] = useState(false);
  const open = (): void => {
    setOpen(true);
    analytics.logEvent('terminal_header_symbol_spec_button_open', { symbol: symbol.name, specification: 'opened' });
  };
  const close = (): void => {
    setOpen(false);
    analytics.logEvent('terminal_header_symbol_spec_button_close', { symbol: symbol.name, specification: 'closed' });
  };
  return (
    <>
      <IconButton icon="info" label={t('specification_panel_header')} onPress={open} />
      <SpecificationSheet symbol={symbol} isOpen={isOpen} onClose={close} />
    </>
  );
}

function FavouriteStar({ name }: { readonly name: string }) {
  const symbols = useService(SymbolsService);
  const analytics = useService(Analytics);
  const { t } = useTexts();
  const isFavourite = useValue(symbols.favourites).includes(name);
  const toggle = async (): Promise<void> => {
    try {
      if (await symbols.toggleFavourite(name)) analytics.logEvent('terminal_header_add_favourite', { symbol: name, favourite: 'add' });
      else analytics.logEvent('terminal_header_remove_favourite', { symbol: name, favourite: 'remove' });
    } catch (error) {
      toasts.fail(error);
    }
  };
  return (
    <IconButton
      icon={isFavourite ? 'starFilled' : 'star'}
      tone={isFavourite ? 'primary' : 'plain'}
      label={t('markets_tabs_favorites')}
      isPressed={isFavourite}
      onPress={toggle}
    />
  );
}

const Loading = () => (
  <div className={styles.loading} aria-hidden="true">
    <Skeleton width={180} height={40} />
    <ChartSkeleton />
    <Skeleton height={60} radius={12} />
  </div>
);
