import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { TradingAccount } from '../../accounts/model/account';
import { SubmitCancelled } from '../../core/failures';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { toasts } from '../../design/feedback/toasts';
import { useDraft } from '../../design/form/useDraft';
import { ConfirmSheet } from '../../design/layers/ConfirmSheet';
import { TaggedText } from '../../design/text/TaggedText';
import { useTexts } from '../../l10n/useTexts';
import { OrderActions, orderKey } from '../model/orderActions';
import { isPendingType, termsOf } from '../model/orderRules';
import { OrdersStore } from '../model/ordersStore';
import { MarketStatus } from '../model/symbols/marketStatus';
import { SymbolsService } from '../model/symbols/symbolsService';
import type { TradeRecord } from '../model/tradingHub';
import { AskedOrder } from './AskedOrder';
import styles from './CloseOrDeleteOrder.module.css';
import { CloseTradeSheet } from './CloseTradeSheet';
import { type CloseDraft, closeDraftName } from './closeDraft';
import { endedText, placedText } from './orderTexts';
import { RequestNotice } from './RequestNotice';

interface Props {
  readonly account: TradingAccount;
  /** The order when the user asked to close it. */
  readonly asked: TradeRecord | undefined;
  /** Contains the order whose sheet is closing: by then another one may be open. */
  readonly onClose: (orderId: number | undefined) => void;
  readonly onDone?: (() => void) | undefined;
}

/** Asks how much of a trade to close, or whether to delete an order, and executes it. */
export function CloseOrDeleteOrder({ account, asked, onClose, onDone }: Props) {
  const accountId = account.id;
  const orders = useService(OrdersStore);
  const actions = useService(OrderActions);
  const symbols = useService(SymbolsService);
  const { t } = useTexts();
  const { data } = useValue(orders.states);
  const orderId = asked?.id;
  const found = orderId === undefined ? undefined : orders.find(orderId);
  const isPending = asked && isPendingType(asked.type);
  // If a pending order has become a trade, the question about deleting it no longer applies.
  const isFilled = found !== undefined && isPendingType(found.type) !== isPending;
  // An order that the list lacks may still be open.
  const order = isFilled || data?.accountId !== accountId ? undefined : (found ?? asked);
  const request = useValue(actions.running).get(orderKey(accountId, orderId ?? 0));
  // The last trade stays visible during the closing animation.
  const [lastTrade, setLastTrade] = useState<TradeRecord>();
  const trade = order && !isPending ? order : lastTrade;
  if (trade !== lastTrade) setLastTrade(trade);
  const symbol = trade && symbols.find(trade.symbol);

  const close = (): void => onClose(orderId);
  const own = useRef<TradeRecord>(undefined);
  useEffect(() => {
    // The user's own action is reported by its outcome.
    if (!isFilled || own.current === asked) return;
    onClose(orderId);
    toasts.show({
      text: placedText(found, symbols.find(found.symbol), account, t),
      tone: 'success',
      about: routes.portfolio.location({ accountId }),
    });
  });
  const showEnd = useEffectEvent((last: TradeRecord) => {
    if (own.current === asked) return;
    onClose(orderId);
    // The order's own page tells it, too.
    if (!onDone) toasts.show({ text: endedText(last, t) });
  });
  useEffect(() => {
    const end = asked && actions.ended(accountId, asked).subscribe((last) => showEnd(last));
    return () => end?.unsubscribe();
  }, [actions, accountId, asked]);

  const finish = (): void => {
    close();
    onDone?.();
  };

  const remove = async (pending: TradeRecord): Promise<void> => {
    own.current = asked;
    try {
      if (await actions.remove(accountId, pending)) finish();
    } catch (error) {
      own.current = undefined;
      toasts.fail(error);
      close();
    }
  };

  const doubt = asked && (
    <div className={styles.doubt}>
      <RequestNotice request={request} />
    </div>
  );
  return (
    <>
      <ConfirmSheet
        isOpen={order !== undefined && isPending === true}
        onClose={close}
        isDanger
        isBusy={request !== undefined}
        title={asked && t('order_title_cancel', { symbol: asked.symbol })}
        onConfirm={() => order && remove(order)}
      >
        {asked && <AskedOrder order={asked} account={account} />}
        <TaggedText text={t('portfolio_delete_order_question')} />
        {doubt}
      </ConfirmSheet>
      {trade && (
        <CloseTradeSheet
          key={trade.id}
          {...{ account, trade }}
          terms={symbol && termsOf(symbol)}
          isOpen={order === trade}
          isBusy={request !== undefined}
          onClose={close}
          onConfirm={async (volume) => {
            own.current = asked;
            try {
              if (!(await actions.close(accountId, trade, volume))) throw new SubmitCancelled();
              finish();
            } catch (error) {
              own.current = undefined;
              throw error;
            }
          }}
        >
          {doubt}
        </CloseTradeSheet>
      )}
    </>
  );
}

/** Opens the question for one order. Outside market hours it shows the reason instead. */
export function useEndOrder(): {
  asked: TradeRecord | undefined;
  ask: (order: TradeRecord) => void;
  close: (orderId: number | undefined) => void;
} {
  const marketStatus = useService(MarketStatus);
  const orders = useService(OrdersStore);
  const { t } = useTexts();
  const [asked, setAsked] = useState<TradeRecord>();
  const draft = useDraft<CloseDraft>(closeDraftName);
  /** The sheet was open when the user left the page. */
  const [leftId, setLeftId] = useState(() => draft.read()?.orderId);
  useValue(orders.states);
  const left = leftId === undefined ? undefined : orders.find(leftId);
  if (left) {
    setLeftId(undefined);
    setAsked(left);
  }
  const ask = (order: TradeRecord): void => {
    const { symbol, type } = order;
    // If the hours are unknown, the broker decides.
    if (marketStatus.of(symbol).value?.isOpen ?? true) {
      draft.clear();
      setAsked(order);
    } else if (isPendingType(type)) toasts.show({ text: t('portfolio_delete_order_outside_of_market_hours_error') });
    else toasts.show({ text: t('portfolio_close_trade_outside_of_market_hours_error') });
  };
  const close = (ended: number | undefined): void => {
    if (draft.read()?.orderId === ended) draft.clear();
    setAsked((now) => (now?.id === ended ? undefined : now));
  };
  return { asked, ask, close };
}
