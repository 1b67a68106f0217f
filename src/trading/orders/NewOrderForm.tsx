import type { TradingAccount } from '../../accounts/model/account';
import { decimal } from '../../core/decimal';
import { outcomeUnknown } from '../../core/lostAnswer';
import { useHolderState } from '../../core/useHolder';
import { Button } from '../../design/controls/Button';
import { SegmentSwitch } from '../../design/controls/SegmentSwitch';
import { Notice } from '../../design/feedback/Notice';
import { NumericStepperField } from '../../design/fields/NumericStepperField';
import { RepeatButton } from '../../design/fields/RepeatButton';
import { formatNumber, formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { type Level, volumeDigits } from '../model/orderRules';
import styles from './NewOrderForm.module.css';
import type { NewOrderHolder } from './newOrderHolder';
import { type OrderForm, orderForm } from './orderForm';
import { confirmText, moneyOf } from './orderTexts';
import { SlTpModeDropdown } from './SlTpModeDropdown';

interface Props {
  readonly setup: NewOrderHolder;
  readonly account: TradingAccount;
  readonly onClose: () => void;
  readonly onDeposit: () => void;
}

export function NewOrderForm({ setup, account, onClose, onDeposit }: Props) {
  const { t, message } = useTexts();
  const { data } = useHolderState(setup);
  if (!data) return null;
  const { terms, tradeCondition, priceConditionActive, progress, freeMargin } = data;
  const form = orderForm(data);
  const { errors, margin } = form;
  const isShort = margin !== undefined && freeMargin !== undefined && margin.gt(freeMargin) && !priceConditionActive;
  const obstacle = !data.accountEnabled
    ? account.readOnly
      ? 'account_status_message_read_only'
      : 'terminal_trading_account_disabled'
    : !data.connected
      ? 'socket_disconnected'
      : !data.marketOpen && 'trade_market_is_closed_label';
  const leap = formatNumber(terms.lotStep.times(10));

  return (
    // Not a form: the keyboard's "done" would send the order.
    <div className={styles.form} data-side={tradeCondition}>
      <SegmentSwitch
        options={[
          { value: 'market', label: t('terminal_trading_popup_market_label') },
          { value: 'pending', label: t('terminal_trading_popup_pending_label') },
        ]}
        value={priceConditionActive ? 'pending' : 'market'}
        onChange={(value) => void setup.add({ type: 'PriceConditionActiveChangedTradingOrderSetupEvent', isActive: value === 'pending' })}
      />

      <div className={styles.quantity}>
        <RepeatButton
          label={`−${leap}`}
          className={styles.leap}
          onStep={() => void setup.add({ type: 'QuantityAdjustTradingOrderSetupEvent', isUp: false, isLarge: true })}
        >
          <bdi dir="ltr">−{leap}</bdi>
        </RepeatButton>
        <NumericStepperField
          name="quantity"
          label={t('terminal_trading_popup_quantity_label')}
          value={data.quantityText}
          step={terms.lotStep}
          digits={volumeDigits(terms)}
          error={errors.quantity && message(errors.quantity)}
          onChange={(text) => void setup.add({ type: 'QuantityChangedTradingOrderSetupEvent', text })}
          onStep={(direction) => void setup.add({ type: 'QuantityAdjustTradingOrderSetupEvent', isUp: direction > 0, isLarge: false })}
        />
        <RepeatButton
          label={`+${leap}`}
          className={styles.leap}
          onStep={() => void setup.add({ type: 'QuantityAdjustTradingOrderSetupEvent', isUp: true, isLarge: true })}
        >
          <bdi dir="ltr">+{leap}</bdi>
        </RepeatButton>
      </div>

      {priceConditionActive && (
        <NumericStepperField
          name="pendingPrice"
          label={t('terminal_trading_popup_when_price_is_label')}
          value={data.tradingPriceText}
          step={terms.tick}
          digits={terms.digits}
          error={errors.pendingPrice && message(errors.pendingPrice)}
          onChange={(text) => void setup.add({ type: 'TradingPriceChangedTradingOrderSetupEvent', text })}
          onStep={(direction, count) => void setup.add({ type: 'TradingPriceAdjustTradingOrderSetupEvent', isUp: direction > 0, count })}
        />
      )}

      <LevelField level="takeProfit" setup={setup} account={account} form={form} />
      <LevelField level="stopLoss" setup={setup} account={account} form={form} />

      <div className={styles.money}>
        <span data-short={isShort || undefined}>{t('terminal_trading_popup_margin_hint', { margin: moneyOf(account, margin) })}</span>
        <span>{t('terminal_trading_popup_free_margin_hint', { margin: moneyOf(account, freeMargin) })}</span>
      </div>

      {obstacle && <Notice>{t(obstacle)}</Notice>}
      {progress === 'unsure' && <Notice>{message(outcomeUnknown)}</Notice>}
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
        <span className={styles.confirm}>
          <Button
            isBusy={progress !== 'none'}
            isDisabled={progress === 'none' && !form.canTrade}
            onPress={() => setup.add({ type: 'TradeButtonPushedTradingOrderSetupEvent' })}
          >
            {confirmText(form, terms.digits, t)}
          </Button>
        </span>
      </div>
    </div>
  );
}

const names = { takeProfit: 'TakeProfit', stopLoss: 'StopLoss' } as const;
const cent = decimal('0.01');
const whenClosed = {
  takeProfit: { price: 'stop_loss_take_profit_mode_price_subtitle', usd: 'take_profit_mode_usd_subtitle' },
  stopLoss: { price: 'stop_loss_take_profit_mode_price_subtitle', usd: 'stop_loss_mode_usd_subtitle' },
} as const;

interface LevelFieldProps extends Pick<Props, 'setup' | 'account'> {
  readonly level: Level;
  readonly form: OrderForm;
}

function LevelField({ level, setup, account, form }: LevelFieldProps) {
  const { t, message } = useTexts();
  const { data } = useHolderState(setup);
  if (!data) return null;
  const { terms, [level]: input } = data;
  const { price, profit } = form.levels[level];
  const error = form.errors[level];
  const isPrice = input.mode === 'price';
  const amount = profit && moneyOf(account, profit, true);
  const hint = isPrice
    ? amount && (level === 'takeProfit' ? t('trading_order_profit', { profit: amount }) : t('trading_order_loss', { loss: amount }))
    : price && t('terminal_trading_popup_price_level_hint', { price: formatPrice(price, terms.digits) });
  return (
    <div className={styles.level}>
      <NumericStepperField
        name={level}
        label={t(
          level === 'takeProfit' ? 'transaction_full_setting_take_profit_field_label' : 'transaction_full_setting_stop_loss_field_label',
        )}
        value={input.text}
        step={isPrice ? terms.tick : cent}
        digits={isPrice ? terms.digits : 2}
        error={error && message(error)}
        suffix={hint || t(whenClosed[level][input.mode])}
        onChange={(text) => void setup.add({ type: `${names[level]}ChangedTradingOrderSetupEvent`, text })}
        onStep={(direction, count) => void setup.add({ type: `${names[level]}AdjustTradingOrderSetupEvent`, isUp: direction > 0, count })}
      />
      <SlTpModeDropdown
        level={level}
        value={input.mode}
        isCentAccount={account.type === 'cent'}
        onChange={(mode) => void setup.add({ type: `${names[level]}ModeChangedTradingOrderSetupEvent`, mode })}
      />
    </div>
  );
}
