import { useEffect } from 'react';
import type { TradingAccount } from '../../accounts/model/account';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState, useValue } from '../../core/state/useHolder';
import { useIsMounted } from '../../core/state/useIsMounted';
import { Card } from '../../design/cards/Card';
import { Button } from '../../design/controls/Button';
import { Notice } from '../../design/feedback/Notice';
import { toasts } from '../../design/feedback/toasts';
import { NumericStepperField } from '../../design/fields/NumericStepperField';
import { Form } from '../../design/form/Form';
import { useDraft } from '../../design/form/useDraft';
import { Icon } from '../../design/icons/Icon';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';
import { SupportChatButton } from '../../platform/supportChat/SupportChatButton';
import { OrderActions, orderKey } from '../model/orderActions';
import { isPendingType, type Level, type OrderTerms } from '../model/orderRules';
import { OrdersStore } from '../model/ordersStore';
import { QuoteBook } from '../model/quotes/quoteBook';
import { MarketStatus } from '../model/symbols/marketStatus';
import type { TradingSymbol } from '../model/symbols/symbol';
import type { TradeRecord } from '../model/tradingHub';
import { ConnectionBanner } from '../pieces/ConnectionBanner';
import { MarketStateLine } from '../pieces/MarketStateLine';
import { CloseOrDeleteOrder, useEndOrder } from './CloseOrDeleteOrder';
import { LevelField } from './LevelField';
import styles from './OrderDetails.module.css';
import { OrderFacts } from './OrderFacts';
import { OrderHeadline } from './OrderHeadline';
import { OrderSection } from './OrderSection';
import { type ChangeableFields, changeOf, OrderChangeHolder, touchedFields } from './orderChangeHolder';
import type { OrderEntries } from './orderEntries';
import { endedText, placedText } from './orderTexts';
import { RequestNotice } from './RequestNotice';
import { useOrderForm } from './useOrderForm';

interface Props {
  readonly account: TradingAccount;
  readonly order: TradeRecord;
  /** Undefined if the broker does not list the instrument any more. */
  readonly symbol: TradingSymbol | undefined;
  readonly terms: OrderTerms;
  /** The pending order has become this trade. */
  readonly onFilled: (trade: TradeRecord) => void;
}

/** One open trade or pending order: its data, what can be changed, and the button that ends it. */
export function OrderDetails(props: Props) {
  const { account, order, symbol, terms, onFilled } = props;
  const navigation = useService(NavigationKey);
  const orders = useService(OrdersStore);
  const marketStatus = useService(MarketStatus);
  const quotes = useService(QuoteBook);
  const actions = useService(OrderActions);
  const log = useService(Loggers).get('flowPortfolio');
  const { t } = useTexts();
  const isMounted = useIsMounted();
  // A pending order that was filled meanwhile has other fields.
  const draft = useDraft<Partial<ChangeableFields>>(`change ${order.type}`);
  const list = routes.portfolio.location({ accountId: account.id, portfolioPageType: isPendingType(order.type) ? 'orders' : 'trades' });
  const goBack = (): void => navigation.pop(undefined, list);
  const leave = (): void => {
    draft.clear();
    if (isMounted.current) goBack();
  };
  const edit = useHolder(
    () =>
      new OrderChangeHolder({
        account,
        order,
        terms,
        orders,
        marketStatus,
        quotes,
        actions,
        log,
        draft: draft.read(),
        reports: {
          onModified: leave,
          onGone: (last) => {
            leave();
            const wasTrade = !isPendingType(last.type);
            const overview = routes.tradeOverview.location({ accountId: account.id, orderId: order.id });
            toasts.show({ text: endedText(last, t), ...(wasTrade && { onPress: () => navigation.push(overview) }) });
          },
          onFilled: (trade) => {
            toasts.show({
              text: placedText(trade, symbol, account, t),
              tone: 'success',
              about: routes.portfolio.location({ accountId: account.id }),
            });
            onFilled(trade);
          },
        },
      }),
  );
  const { data } = useHolderState(edit);
  const touched = JSON.stringify(data && touchedFields(data));
  useEffect(() => (touched ? draft.write(JSON.parse(touched)) : draft.clear()), [touched, draft]);
  return data && <Editing {...props} edit={edit} entries={data} opened={data.opened ?? order} onBack={goBack} onLeave={leave} />;
}

interface EditingProps extends Props {
  readonly edit: OrderChangeHolder;
  readonly entries: OrderEntries;
  readonly opened: TradeRecord;
  readonly onBack: () => void;
  readonly onLeave: () => void;
}

const titles = { takeProfit: 'transaction_full_setting_take_profit_title', stopLoss: 'transaction_full_setting_stop_loss_title' } as const;
const names = { takeProfit: 'TakeProfit', stopLoss: 'StopLoss', pendingPrice: 'TradingPrice' } as const;

function Editing({ account, symbol, edit, entries, opened, onBack, onLeave }: EditingProps) {
  const orders = useService(OrdersStore);
  const isWhole = useValue(orders.isWhole$);
  const market = useValue(useService(MarketStatus).of(opened.symbol));
  const { t, message } = useTexts();
  const { isPending, side } = entries;
  const ending = useEndOrder();
  const request = useValue(useService(OrderActions).running).get(orderKey(account.id, opened.id));
  const isBusy = request !== undefined;
  const touched = touchedFields(entries);
  const { checked, form } = useOrderForm({
    entries,
    // Until something is changed, it is the order that was sent.
    isSent: isBusy || !touched,
    onType: (field, text) => field !== 'quantity' && edit.add({ type: `${names[field]}Changed`, text }),
    send: () => edit.send({ type: isPending ? 'EditButton' : 'EditButtonTradeEditEvent' }),
  });
  const canModify = !account.readOnly && entries.marketOpen && changeOf(entries) !== undefined;

  const section = (level: Level) => (
    <OrderSection
      title={t(titles[level])}
      isOn={entries[level].isOn}
      onChange={account.readOnly ? undefined : (isOn) => void edit.add({ type: `${names[level]}ActiveChanged`, isOn })}
    >
      <LevelField
        {...{ level, entries, checked, account }}
        field={form.field(level)}
        onStep={(isUp, count) => void edit.add({ type: 'Stepped', field: level, isUp, count })}
      />
    </OrderSection>
  );

  return (
    <Screen
      title={opened.symbol}
      titleDetail={`${t(isPending ? 'order_id_title' : 'trade_id_title')} ${opened.id}`}
      subtitle={market && !market.isOpen ? <MarketStateLine state={market} /> : symbol && message(symbol.description)}
      onBack={onBack}
      actions={<SupportChatButton screenName="orderEdit" />}
      footer={
        !account.readOnly && (
          // Moving prices make a level invalid and valid again. The button keeps its place, so that no other one moves under
          // the finger, also while the page closes after a change.
          <div className={styles.buttons} data-side={side} data-count={(entries.marketOpen && touched) || isBusy || form.isBusy ? 2 : 1}>
            <div className={styles.doubt}>
              <RequestNotice request={request} />
            </div>
            <Button variant="outlined" isDisabled={isBusy} onPress={() => ending.ask(opened)}>
              {t(isPending ? 'cancel_order_button' : 'close_trade')}
            </Button>
            {(canModify || isBusy) && (
              <Button isBusy={isBusy} onPress={() => form.submit()}>
                {t('pageHomeConfirm')}
              </Button>
            )}
          </div>
        )
      }
    >
      <ConnectionBanner isOutdated={!isWhole && !orders.find(opened.id)} />
      <Form form={form} isSentByButton>
        <OrderHeadline order={opened} account={account} />
        <Card hasNoPadding>
          <OrderFacts side={side} order={opened} prices={entries.prices} digits={entries.terms.digits} />
        </Card>
        {account.readOnly ? (
          <Notice>{t('account_status_message_read_only')}</Notice>
        ) : (
          market && !market.isOpen && <Notice>{t('trade_market_is_closed_label')}</Notice>
        )}
        <Card hasNoPadding>
          {isPending && (
            <div className={styles.price}>
              <NumericStepperField
                {...form.field('pendingPrice')}
                look="row"
                label={t('transaction_full_trading_price_title')}
                digits={entries.terms.digits}
                isDisabled={account.readOnly}
                onStep={(isUp, count) => void edit.add({ type: 'Stepped', field: 'pendingPrice', isUp, count })}
              />
            </div>
          )}
          {section('takeProfit')}
          {section('stopLoss')}
        </Card>
        {(entries.takeProfit.isOn || entries.stopLoss.isOn) && (
          <p className={styles.estimate}>
            <Icon name="info" size={18} />
            {t('transaction_full_profit_loss_warning')}
          </p>
        )}
      </Form>
      <CloseOrDeleteOrder
        account={account}
        asked={ending.asked}
        onClose={ending.close}
        onDone={() => {
          edit.finish();
          onLeave();
        }}
      />
    </Screen>
  );
}
