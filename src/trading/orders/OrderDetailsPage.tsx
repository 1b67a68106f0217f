import { useEffect, useState } from 'react';
import { AccountsService } from '../../accounts/model/accountsService';
import { brokerClock } from '../../core/brokerClock';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { useQuery } from '../../core/state/useQuery';
import { Skeleton } from '../../design/controls/Skeleton';
import { ErrorView } from '../../design/feedback/ErrorView';
import { Screen } from '../../design/page/Screen';
import { OrderActions } from '../model/orderActions';
import { termsOfOrder } from '../model/orderRules';
import { OrdersStore } from '../model/ordersStore';
import { SymbolsService } from '../model/symbols/symbolsService';
import type { TradeRecord } from '../model/tradingHub';
import { ConnectionBanner } from '../pieces/ConnectionBanner';
import { OrderDetails } from './OrderDetails';
import styles from './OrderDetails.module.css';

/** Milliseconds for which the list may be incomplete after a restart of the trading server. */
const restartTime = 10_000;
/** Milliseconds since the opening of the oldest orders to look for. */
const longestAge = 90 * 86_400_000;

/** One open trade or pending order. Found by its id, so that the page also opens from its address. */
export function OrderDetailsPage({ params: { orderId } }: PageProps<typeof routes.orderEdit>) {
  const accounts = useService(AccountsService);
  const symbols = useService(SymbolsService);
  const orders = useService(OrdersStore);
  const actions = useService(OrderActions);
  const navigation = useService(NavigationKey);

  const account = useValue(accounts.active);
  const { data, error } = useValue(orders.states);
  const instruments = useQuery(symbols.list);

  // Keeps the order as it was opened; its holder handles the case that it no longer exists.
  const [order, setOrder] = useState<TradeRecord>();
  const found = order ?? orders.find(orderId);
  if (found !== order) setOrder(found);
  const accountId = account?.id;
  const isMissing = !found && data !== undefined && data.accountId === accountId;
  useEffect(() => {
    if (!isMissing || accountId === undefined) return undefined;
    const leave = () => navigation.replace(routes.tradeOverview.location({ accountId, orderId }));
    // Closed meanwhile, as after a link of an older message.
    const end = actions.ended(accountId, { id: orderId, openTime: new Date(brokerClock.now() - longestAge) }).subscribe(leave);
    // It may also be among the records that cannot be read.
    const limit = setTimeout(leave, orders.isWhole$.value ? restartTime : 0);
    return () => {
      end.unsubscribe();
      clearTimeout(limit);
    };
  }, [isMissing, accountId, orderId, actions, orders, navigation]);

  if (account && found && instruments.data) {
    const symbol = symbols.find(found.symbol);
    const terms = termsOfOrder(found, symbol);
    // Another instrument list may bring other terms.
    return <OrderDetails key={`${found.type} ${symbol !== undefined}`} order={found} onFilled={setOrder} {...{ account, symbol, terms }} />;
  }
  const failure = data ? instruments.error : error;
  return (
    <Screen onBack={() => navigation.pop()}>
      {failure === undefined ? (
        <>
          <ConnectionBanner />
          <div className={styles.loading} aria-hidden="true">
            <Skeleton width={150} height={44} />
            <Skeleton width={200} height={18} />
            <Skeleton height={192} radius={20} />
            <Skeleton height={96} radius={20} />
          </div>
        </>
      ) : (
        <ErrorView failure={failure} onRetry={data ? symbols.list.load : orders.refresh} />
      )}
    </Screen>
  );
}
