import { type ReactNode, useEffect, useMemo, useState } from 'react';
import type { TradingAccount } from '../../accounts/model/account';
import { type Decimal, digitsOf, min, parseDecimal } from '../../core/decimal';
import { NumericStepperField } from '../../design/fields/NumericStepperField';
import { Form } from '../../design/form/Form';
import { useDraft } from '../../design/form/useDraft';
import { useForm } from '../../design/form/useForm';
import { ConfirmSheet } from '../../design/layers/ConfirmSheet';
import { useOpenings } from '../../design/layers/useOpenings';
import { useTexts } from '../../l10n/useTexts';
import { defaultLots, type OrderTerms, stepped } from '../model/orderRules';
import type { TradeRecord } from '../model/tradingHub';
import { LiveProfit } from '../pieces/LiveProfit';
import { AskedOrder } from './AskedOrder';
import styles from './CloseTradeSheet.module.css';
import { type CloseDraft, closeDraftName } from './closeDraft';
import { closeVolumeError } from './fieldErrors';

interface Props {
  readonly account: TradingAccount;
  readonly trade: TradeRecord;
  readonly terms: OrderTerms | undefined;
  readonly isOpen: boolean;
  readonly isBusy: boolean;
  readonly onClose: () => void;
  readonly onConfirm: (volume: Decimal) => Promise<void>;
  readonly children?: ReactNode;
}

/** Asks how much of a trade to close; all of it by default. */
export function CloseTradeSheet(props: Props) {
  return <Content key={useOpenings(props.isOpen)} {...props} />;
}

function Content({ account, trade, terms, isOpen, isBusy, onClose, onConfirm, children }: Props) {
  const { t, message } = useTexts();
  const draft = useDraft<CloseDraft>(closeDraftName);
  const [typed, setText] = useState(() => {
    const left = isOpen ? draft.read() : undefined;
    return left?.orderId === trade.id ? left.volume : undefined;
  });
  useEffect(() => {
    if (isOpen) draft.write({ orderId: trade.id, volume: typed });
  }, [isOpen, draft, trade.id, typed]);
  const text = typed ?? trade.volume.toString();
  const { lotStep, lotMin } = terms ?? defaultLots;
  const error = closeVolumeError(text, trade.volume, { lotStep, lotMin });
  const part = useMemo(() => (error ? undefined : parseDecimal(text)), [error, text]);
  const form = useForm({
    values: { volume_field: text },
    onChange: (change) => setText(change.volume_field),
    checks: { volume_field: () => error && message(error) },
    unfinished: { volume_field: () => error?.isUnfinished ?? false },
    send: async () => {
      // A request that was interrupted by a reload must not wait in the sheet to be sent again.
      draft.clear();
      if (part) await onConfirm(part);
    },
  });
  return (
    <ConfirmSheet
      isOpen={isOpen}
      onClose={onClose}
      title={t('order_title_close', { symbol: trade.symbol })}
      isBusy={isBusy || form.isBusy}
      onConfirm={form.submit}
    >
      <Form form={form} isSentByButton className={styles.content}>
        <AskedOrder order={trade} account={account}>
          {t('portfolio_close_all_orders_profit_title')}{' '}
          <b>
            <LiveProfit of={trade.id} part={part} />
          </b>
        </AskedOrder>
        <NumericStepperField
          {...form.field('volume_field')}
          // What was sent is not checked again: compared with the rest of the trade, it would look refused.
          {...((isBusy || form.isBusy) && { error: undefined })}
          look="figure"
          label={t('portfolio_close_trade_quantities_field')}
          digits={digitsOf(lotStep)}
          onStep={(isUp) => setText(min(trade.volume, stepped(text, isUp ? lotStep : lotStep.neg())).toString())}
        />
      </Form>
      {children}
    </ConfirmSheet>
  );
}
