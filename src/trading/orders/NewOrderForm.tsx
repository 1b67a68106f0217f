import { currencySign, type TradingAccount } from '../../accounts/model/account';
import { maskAmounts } from '../../accounts/model/amountVisibility';
import type { Decimal } from '../../core/decimal';
import { outcomeUnknown } from '../../core/lostAnswer';
import { Button } from '../../design/controls/Button';
import { SegmentSwitch } from '../../design/controls/SegmentSwitch';
import { Notice } from '../../design/feedback/Notice';
import { NumericStepperField } from '../../design/fields/NumericStepperField';
import { RepeatButton } from '../../design/fields/RepeatButton';
import { Form } from '../../design/form/Form';
import { formatMoney, formatNumber } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { Level } from '../model/orderRules';
import { StatusFailure } from '../model/tradingFailures';
import { LevelField } from './LevelField';
import styles from './NewOrderForm.module.css';
import { canTrade, type NewOrderHolder, type OrderSetupState, orderMargin } from './newOrderHolder';
import { confirmText } from './orderTexts';
import { SlTpModeDropdown } from './SlTpModeDropdown';
import { useIsShown } from './useIsShown';
import { useOrderForm } from './useOrderForm';

interface Props {
  readonly setup: NewOrderHolder;
  readonly data: OrderSetupState;
  readonly account: TradingAccount;
  /** Whether the account's amounts are shown. */
  readonly isShown: boolean;
  readonly onClose: () => void;
  readonly onDeposit: () => void;
}

const typed = {
  quantity: 'QuantityChangedTradingOrderSetupEvent',
  pendingPrice: 'TradingPriceChangedTradingOrderSetupEvent',
  takeProfit: 'TakeProfitChangedTradingOrderSetupEvent',
  stopLoss: 'StopLossChangedTradingOrderSetupEvent',
} as const;

const names = { takeProfit: 'TakeProfit', stopLoss: 'StopLoss' } as const;

function obstacleOf({ accountEnabled, connected, marketOpen }: OrderSetupState, { readOnly }: TradingAccount) {
  if (!accountEnabled) return readOnly ? 'account_status_message_read_only' : 'terminal_trading_account_disabled';
  if (!connected) return 'socket_disconnected';
  return marketOpen ? undefined : 'trade_market_is_closed_label';
}

export function NewOrderForm({ setup, data, account, isShown, onClose, onDeposit }: Props) {
  const { t, message } = useTexts();
  const isOpen = useIsShown();
  const { terms, tradeCondition, priceConditionActive, placing, freeMargin } = data;
  const { form, control } = useOrderForm({
    entries: data,
    onType: (field, text) => setup.add({ type: typed[field], text }),
    send: () => setup.send({ type: 'TradeButtonPushedTradingOrderSetupEvent' }),
    refusals: (error) =>
      isOpen.current && error instanceof StatusFailure && error.status === 'errorBadVolume' ? { quantity: message(error.l10n) } : undefined,
  });
  const margin = orderMargin(data, form);
  const isShort = margin !== undefined && freeMargin !== undefined && margin.gt(freeMargin) && !priceConditionActive;
  const money = (amount: Decimal | undefined): string => (amount ? formatMoney(amount, { symbol: currencySign(account) }) : '–');
  const isBusy = placing !== undefined || control.isBusy;
  const obstacle = obstacleOf(data, account);
  const leap = formatNumber(terms.lotStep.times(10));
  const stepQuantity = (isUp: boolean, isLarge: boolean) => void setup.add({ type: 'QuantityAdjustTradingOrderSetupEvent', isUp, isLarge });

  const levelRow = (level: Level) => (
    <div className={styles.level}>
      <LevelField
        {...{ level, form, account, isShown }}
        entries={data}
        field={control.field(level)}
        onStep={(isUp, count) => void setup.add({ type: `${names[level]}AdjustTradingOrderSetupEvent`, isUp, count })}
      />
      <SlTpModeDropdown
        level={level}
        value={data[level].mode}
        isCentAccount={account.type === 'cent'}
        onChange={(mode) => void setup.add({ type: `${names[level]}ModeChangedTradingOrderSetupEvent`, mode })}
      />
    </div>
  );

  return (
    <Form form={control} isSentByButton>
      <SegmentSwitch
        options={[
          { value: 'market', label: t('terminal_trading_popup_market_label') },
          { value: 'pending', label: t('terminal_trading_popup_pending_label') },
        ]}
        value={priceConditionActive ? 'pending' : 'market'}
        onChange={(value) => void setup.add({ type: 'PriceConditionActiveChangedTradingOrderSetupEvent', isActive: value === 'pending' })}
      />

      <div className={styles.quantity}>
        <RepeatButton label={`−${leap}`} className={styles.leap} onStep={() => stepQuantity(false, true)}>
          <bdi dir="ltr">−{leap}</bdi>
        </RepeatButton>
        <NumericStepperField
          {...control.field('quantity')}
          label={t('terminal_trading_popup_quantity_label')}
          onStep={(isUp) => stepQuantity(isUp, false)}
        />
        <RepeatButton label={`+${leap}`} className={styles.leap} onStep={() => stepQuantity(true, true)}>
          <bdi dir="ltr">+{leap}</bdi>
        </RepeatButton>
      </div>

      {priceConditionActive && (
        <NumericStepperField
          {...control.field('pendingPrice')}
          label={t('terminal_trading_popup_when_price_is_label')}
          onStep={(isUp, count) => void setup.add({ type: 'TradingPriceAdjustTradingOrderSetupEvent', isUp, count })}
        />
      )}

      {levelRow('takeProfit')}
      {levelRow('stopLoss')}

      <div className={styles.money}>
        <span data-short={isShort || undefined}>{t('terminal_trading_popup_margin_hint', { margin: money(margin) })}</span>
        <span>{t('terminal_trading_popup_free_margin_hint', { margin: maskAmounts(money(freeMargin), isShown) })}</span>
      </div>

      {obstacle && <Notice>{t(obstacle)}</Notice>}
      {placing === 'unsure' && <Notice>{message(outcomeUnknown)}</Notice>}
      {data.isShortOfMoney && (
        <Notice
          action={
            !account.isDemo && (
              <Button variant="text" size="small" onPress={onDeposit}>
                {t('order_create_insufficient_balance_button')}
              </Button>
            )
          }
        >
          {t('order_create_insufficient_balance_title')}
        </Notice>
      )}

      <div className={styles.buttons}>
        <Button variant="outlined" onPress={onClose}>
          {t('button_title_cancel')}
        </Button>
        <span className={styles.confirm} data-side={tradeCondition}>
          <Button isBusy={isBusy} isDisabled={!isBusy && !canTrade(data)} onPress={() => control.submit()}>
            {confirmText(form, terms.digits, t)}
          </Button>
        </span>
      </div>
    </Form>
  );
}
