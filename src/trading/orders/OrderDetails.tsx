import type { ReactNode } from 'react';
import type { TradingAccount } from '../../accounts/model/account';
import type { Decimal } from '../../core/decimal';
import type { Logger } from '../../core/logger';
import { outcomeUnknown } from '../../core/lostAnswer';
import type { Navigation } from '../../core/navigation';
import { useHolder, useHolderState, useValue } from '../../core/useHolder';
import { Button } from '../../design/controls/Button';
import { TaggedText } from '../../design/controls/TaggedText';
import { copyText } from '../../design/feedback/copyText';
import { toasts } from '../../design/feedback/toasts';
import { NumericStepperField } from '../../design/fields/NumericStepperField';
import { Icon } from '../../design/icons/Icon';
import { Screen } from '../../design/page/Screen';
import { trendOf } from '../../design/trendOf';
import { formatDate } from '../../l10n/dates';
import { formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { SupportChatButton } from '../../platform/supportChat/SupportChatButton';
import type { MarketStatus } from '../model/marketStatus';
import type { OrderActions } from '../model/orderActions';
import { closingPrice, type Level, leap, type OrderTerms, type Prices, sideOf, signedVolume } from '../model/orderRules';
import type { OrdersStore } from '../model/ordersStore';
import type { QuoteBook } from '../model/quoteBook';
import type { TradingSymbol } from '../model/symbol';
import type { TradeRecord, TradingHub } from '../model/tradingHub';
import { ConnectionBanner } from '../pieces/ConnectionBanner';
import { LiveProfit, type ProfitLook } from '../pieces/LiveProfit';
import { SignedVolumeChip } from '../pieces/SignedVolumeChip';
import { CloseOrDeleteOrder, useEndOrder } from './CloseOrDeleteOrder';
import { LivePrices } from './LivePrices';
import styles from './OrderDetails.module.css';
import { OrderChangeHolder, orderEditForm } from './orderChangeHolder';
import { moneyOf } from './orderTexts';
import { SwitchableSection } from './SwitchableSection';
import { useIsShown } from './useIsShown';

interface Props {
  readonly account: TradingAccount;
  readonly order: TradeRecord;
  readonly symbol: TradingSymbol;
  readonly terms: OrderTerms;
  readonly look: ProfitLook;
  readonly services: {
    readonly orders: OrdersStore;
    readonly navigation: Navigation;
    readonly hub: TradingHub;
    readonly quotes: QuoteBook;
    readonly marketStatus: MarketStatus;
    readonly actions: OrderActions;
    readonly log: Logger;
  };
}

export function OrderDetails({ account, order: opened, symbol, terms, look, services }: Props) {
  const { t, message } = useTexts();
  const { orders, navigation, hub, quotes, marketStatus, actions, log } = services;
  const isShown = useIsShown();
  const leave = (): void => {
    if (isShown.current) navigation.pop();
  };
  const edit = useHolder(
    () =>
      new OrderChangeHolder({
        ...{ account, order: opened, terms, orders, marketStatus, quotes, actions, log },
        reports: {
          onModified: () => {
            toasts.show({ text: t('order_modified'), tone: 'success' });
            leave();
          },
          onGone: () => {
            toasts.show({ text: t('TradeApi_EModifyOrderResponseStatus_ErrorIncorrectCantModifyInState') });
            leave();
          },
          onUnsure: () => toasts.show({ text: message(outcomeUnknown) }),
          onFailure: toasts.fail,
        },
      }),
  );
  const { data } = useHolderState(edit);
  const isBusy = useValue(actions.busy).has(opened.id);
  const ending = useEndOrder(marketStatus);
  if (!data) return null;

  const { order } = data;
  const form = orderEditForm(data, terms);
  const { isPending, errors } = form;
  const side = sideOf(order.type) ?? 'buy';
  const canModify = form.canModify && !account.readOnly;
  const level = (name: Level, title: string): ReactNode => {
    const { isOn, text } = data[name];
    const { price, profit } = form.levels[name];
    const value = moneyOf(account, profit, true);
    const error = errors[name];
    return (
      <SwitchableSection
        title={title}
        isOn={isOn}
        onChange={
          account.readOnly ? undefined : (next) => void edit.add({ type: 'LevelActiveChangedOrderEditEvent', level: name, isOn: next })
        }
      >
        <NumericStepperField
          name={`${name}TextField`}
          label={t('transaction_full_setting_price_level_label')}
          value={text}
          step={terms.tick}
          digits={terms.digits}
          isDisabled={account.readOnly}
          error={error && message(error)}
          suffix={
            price &&
            data.prices && (
              <span className={styles.outlook}>
                <span>
                  {t('transaction_full_setting_distance_label')} {formatPrice(price.minus(form.from).abs(), terms.digits)}
                </span>
                {profit && (
                  <span data-sign={trendOf(profit) ?? 'none'}>
                    <TaggedText
                      text={
                        name === 'takeProfit' ? t('transaction_full_profit_value', { value }) : t('transaction_full_loss_value', { value })
                      }
                    />
                  </span>
                )}
              </span>
            )
          }
          onChange={(next) => void edit.add({ type: 'LevelChangedOrderEditEvent', level: name, text: next })}
          onStep={(direction, count) =>
            void edit.add({ type: 'LevelAdjustOrderEditEvent', level: name, step: leap(terms.tick, direction > 0, count) })
          }
        />
      </SwitchableSection>
    );
  };

  return (
    <Screen
      title={symbol.name}
      subtitle={message(symbol.description)}
      onBack={() => navigation.pop()}
      actions={<SupportChatButton screenName="orderEdit" />}
      footer={
        !account.readOnly && (
          <div className={styles.buttons} data-side={side} data-count={canModify || isBusy ? 2 : 1}>
            <Button variant="outlined" isDisabled={isBusy} onPress={() => ending.ask(order)}>
              {t(isPending ? 'cancel_order_button' : 'close_trade')}
            </Button>
            {(canModify || isBusy) && (
              <Button isBusy={isBusy} onPress={() => edit.add({ type: 'EditButtonOrderEditEvent' })}>
                {t('pageHomeConfirm')}
              </Button>
            )}
          </div>
        )
      }
    >
      <ConnectionBanner hub={hub} />
      <div className={styles.content}>
        <section className={styles.card}>
          <div className={styles.top}>
            <SignedVolumeChip volume={signedVolume(order)} isOutlined={isPending} />
            {!isPending && (
              <strong className={styles.profit}>
                <LiveProfit of={order.id} look={look} />
              </strong>
            )}
          </div>
          <LivePrices symbol={symbol} quotes={quotes} />
          {!isPending && data.prices && <Move open={order.price} prices={data.prices} side={side} digits={terms.digits} />}
          <dl className={styles.facts}>
            <dt>{t('order_open_time_title')}</dt>
            <dd>{formatDate(order.openTime, 'dateTime')}</dd>
            <dt>{t(isPending ? 'order_id_title' : 'trade_id_title')}</dt>
            <dd>
              <CopiedId id={order.id} isPending={isPending} />
            </dd>
          </dl>
        </section>

        {isPending && (
          <section className={styles.card}>
            <h2 className={styles.title}>{t('transaction_full_trading_price_title')}</h2>
            <NumericStepperField
              name="pendingPrice"
              label={t('transaction_full_trading_price_field')}
              value={data.priceText}
              step={terms.tick}
              digits={terms.digits}
              isDisabled={account.readOnly}
              error={errors.pendingPrice && message(errors.pendingPrice)}
              onChange={(text) => void edit.add({ type: 'TradingPriceChangedOrderEditEvent', text })}
              onStep={(direction, count) =>
                void edit.add({ type: 'TradingPriceAdjustOrderEditEvent', step: leap(terms.tick, direction > 0, count) })
              }
            />
          </section>
        )}
        {level('takeProfit', t('transaction_full_setting_take_profit_title'))}
        {level('stopLoss', t('transaction_full_setting_stop_loss_title'))}
        {(data.takeProfit.isOn || data.stopLoss.isOn) && (
          <p className={styles.estimate}>
            <Icon name="info" size={18} />
            {t('transaction_full_profit_loss_warning')}
          </p>
        )}
      </div>
      <CloseOrDeleteOrder
        {...{ orders, actions, look }}
        accountId={account.id}
        orderId={ending.orderId}
        termsOf={() => terms}
        onClose={ending.close}
        onDone={() => {
          edit.finish();
          leave();
        }}
      />
    </Screen>
  );
}

interface MoveProps {
  readonly open: Decimal;
  readonly prices: Prices;
  readonly side: 'buy' | 'sell';
  readonly digits: number;
}

function Move({ open, prices, side, digits }: MoveProps) {
  const { t } = useTexts();
  const current = closingPrice(side, prices);
  const change = side === 'buy' ? current.minus(open) : open.minus(current);
  return (
    <div className={styles.move}>
      <span>
        {t('trade_edit_current')}
        <b>{formatPrice(current, digits)}</b>
      </span>
      <span>
        {t('trade_edit_open')}
        <b>{formatPrice(open, digits)}</b>
      </span>
      <span>
        {t('trade_edit_change')}
        <b data-sign={trendOf(change)}>{formatPrice(change, digits)}</b>
      </span>
    </div>
  );
}

function CopiedId({ id, isPending }: { readonly id: number; readonly isPending: boolean }) {
  const { t } = useTexts();
  const copied = t(isPending ? 'order_id_copied_to_clipboard' : 'trade_id_copied_to_clipboard');
  return (
    <button type="button" className={styles.id} onClick={() => copyText(String(id), copied)}>
      {id}
      <Icon name="copy" size={18} />
    </button>
  );
}
