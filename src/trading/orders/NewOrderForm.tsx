import { useState } from 'react';
import { AccountLine } from '../../accounts/list/AccountLine';
import { currencySign, type TradingAccount } from '../../accounts/model/account';
import { AccountsService } from '../../accounts/model/accountsService';
import { accountObstacle } from '../../accounts/model/accountText';
import type { Decimal } from '../../core/decimal';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { useIsMounted } from '../../core/state/useIsMounted';
import { Button } from '../../design/controls/Button';
import { SegmentSwitch } from '../../design/controls/SegmentSwitch';
import { Notice } from '../../design/feedback/Notice';
import { NumericStepperField } from '../../design/fields/NumericStepperField';
import { RepeatButton } from '../../design/fields/RepeatButton';
import { Form } from '../../design/form/Form';
import { Sheet } from '../../design/layers/Sheet';
import { SheetButtons } from '../../design/layers/SheetButtons';
import { TaggedText } from '../../design/text/TaggedText';
import { formatMoney, formatNumber } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { type Level, volumeDigits } from '../model/orderRules';
import { StatusFailure } from '../model/tradingFailures';
import { ConnectionBanner } from '../pieces/ConnectionBanner';
import { LevelField } from './LevelField';
import styles from './NewOrderForm.module.css';
import { canTrade, type NewOrderHolder, type OrderSetupState, orderMargin } from './newOrderHolder';
import { confirmText } from './orderTexts';
import { RequestNotice } from './RequestNotice';
import { SlTpModeDropdown } from './SlTpModeDropdown';
import { useOrderForm } from './useOrderForm';

interface Props {
  readonly setup: NewOrderHolder;
  readonly data: OrderSetupState;
  readonly account: TradingAccount;
  readonly isOpen: boolean;
  readonly onClose: () => void;
  readonly onGone: () => void;
  readonly onDeposit: () => void;
}

const typed = {
  quantity: 'QuantityChanged',
  pendingPrice: 'TradingPriceChanged',
  takeProfit: 'TakeProfitChanged',
  stopLoss: 'StopLossChanged',
} as const;

const names = { takeProfit: 'TakeProfit', stopLoss: 'StopLoss' } as const;

export function NewOrderForm({ setup, data, account, isOpen, onClose, onGone, onDeposit }: Props) {
  const { t } = useTexts();
  const isMounted = useIsMounted();
  const { terms, side, isPending, placing, freeMargin } = data;
  const { checked, form } = useOrderForm({
    entries: data,
    isSent: placing !== undefined,
    onType: (field, text) => setup.add({ type: typed[field], text }),
    send: () => setup.send({ type: 'TradeButtonPushed', order: checked.order }),
    refusals: (error) =>
      isMounted.current && error instanceof StatusFailure && error.status === 'errorBadVolume' ? { quantity: error.l10n } : undefined,
  });
  const { isShortOfMoney } = data;
  // Without the space of the notice, the button that changes the quantity would leave the finger.
  const [hasNoticeSpace, setNoticeSpace] = useState(false);
  if (isShortOfMoney && !hasNoticeSpace) setNoticeSpace(true);
  const margin = orderMargin(data, checked);
  const isShort = margin !== undefined && freeMargin !== undefined && margin.gt(freeMargin) && !isPending;
  // With open trades the free margin follows the prices, and would jump without its cents.
  const hasTrades = useValue(useService(AccountsService).figures(account.id))?.volume.gt(0);
  const money = (amount: Decimal | undefined, hasCents = false): string =>
    amount ? formatMoney(amount, { symbol: currencySign(account), hasCents }) : '–';
  const isBusy = placing !== undefined || form.isBusy;
  const obstacle =
    accountObstacle(account, t) ??
    (data.isClosingOnly ? t('terminal_trading_closing_only') : data.marketOpen ? undefined : t('trade_market_is_closed_label'));
  const title = t(`order_title_${side}`, { symbol: terms.symbol });

  const quantity = form.field('quantity');
  const leap = (isUp: boolean) => {
    const text = `${isUp ? '+' : '−'}${formatNumber(terms.lotStep.times(10))}`;
    return (
      <RepeatButton
        label={text}
        className={styles.leap}
        onStep={() => void setup.add({ type: 'QuantityAdjust', isUp, isLarge: true })}
        value={quantity.value}
        onRestore={quantity.onChange}
      >
        <bdi dir="ltr">{text}</bdi>
      </RepeatButton>
    );
  };

  const levelRow = (level: Level) => (
    <LevelField
      {...{ level, checked, account }}
      look="row"
      entries={data}
      field={form.field(level)}
      unit={
        terms.conversion && (
          <SlTpModeDropdown
            level={level}
            value={data[level].mode}
            account={account}
            onChange={(mode) => void setup.add({ type: `${names[level]}ModeChanged`, mode })}
          />
        )
      }
      onStep={(isUp, count) => void setup.add({ type: `${names[level]}Adjust`, isUp, count })}
    />
  );

  return (
    <Sheet
      isOpen={isOpen}
      onClose={onClose}
      onGone={onGone}
      label={title}
      footer={
        <div className={styles.buttons} data-side={side}>
          <div className={styles.connection}>{!obstacle && <ConnectionBanner />}</div>
          <SheetButtons onCancel={onClose}>
            <Button isBusy={isBusy} isDisabled={!isBusy && !canTrade(data)} onPress={() => form.submit()}>
              {confirmText(checked, terms.digits, t)}
            </Button>
          </SheetButtons>
        </div>
      }
    >
      <Form form={form} isSentByButton>
        <header className={styles.header} data-handle>
          <h2>{title}</h2>
          <SegmentSwitch
            isSmall
            label={t('label_order_type')}
            options={[
              { value: 'market', label: t('terminal_trading_popup_market_label') },
              { value: 'pending', label: t('terminal_trading_popup_pending_label') },
            ]}
            value={isPending ? 'pending' : 'market'}
            onChange={(value) => void setup.add({ type: 'PriceConditionActiveChanged', isActive: value === 'pending' })}
          />
          <AccountLine account={account} />
        </header>

        <NumericStepperField
          {...quantity}
          look="figure"
          label={t('terminal_trading_popup_quantity_label')}
          digits={volumeDigits(terms)}
          onStep={(isUp) => void setup.add({ type: 'QuantityAdjust', isUp, isLarge: false })}
          before={leap(false)}
          after={leap(true)}
          note={
            <span className={styles.money}>
              {terms.conversion && (
                <span data-short={isShort || undefined}>
                  <TaggedText text={t('terminal_trading_popup_margin_hint', { margin: `<b>${money(margin)}</b>` })} />
                </span>
              )}
              <span>
                <TaggedText
                  text={t('terminal_trading_popup_free_margin_hint', {
                    margin: `<b>${money(freeMargin, hasTrades)}</b>`,
                  })}
                />
              </span>
            </span>
          }
        />

        <div className={styles.group}>
          {isPending && (
            <NumericStepperField
              {...form.field('pendingPrice')}
              look="row"
              label={t('terminal_trading_popup_when_price_is_label')}
              digits={terms.digits}
              onStep={(isUp, count) => void setup.add({ type: 'TradingPriceAdjust', isUp, count })}
            />
          )}
          {levelRow('takeProfit')}
          {levelRow('stopLoss')}
        </div>

        {obstacle && <Notice>{obstacle}</Notice>}
        <RequestNotice request={placing} />
        {hasNoticeSpace && (
          <div className={isShortOfMoney ? undefined : styles.space}>
            <Notice
              isReply={isShortOfMoney}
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
          </div>
        )}
      </Form>
    </Sheet>
  );
}
