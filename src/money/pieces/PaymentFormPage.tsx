import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Notice } from '../../design/feedback/Notice';
import { Form } from '../../design/form/Form';
import type { FieldBinding, FormControl } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { UserService } from '../../session/model/userService';
import { KYCService } from '../../verification/model/kycService';
import { PaymentAmount } from '../amounts/PaymentAmount';
import type { Payment } from '../model/payment';
import { amountOf, isReady, mayBePossible, type PaymentForm } from '../model/paymentForm';
import { Payments } from '../model/payments';
import { ConfirmButton } from './ConfirmButton';
import { EndedPaymentNotice } from './EndedPaymentNotice';
import styles from './moneyForm.module.css';
import { PaymentCard } from './PaymentCard';
import { PaymentNotice } from './PaymentNotice';

interface Props<Values> {
  readonly title: string;
  readonly payment: PaymentForm;
  readonly form: FormControl<Values>;
  readonly amount: FieldBinding<string>;
  readonly from: ReactNode;
  readonly to: ReactNode;
  /** Reloads the limits. */
  readonly onRetry: () => unknown;
}

/** Form for a withdrawal or transfer. */
export function PaymentFormPage<Values>({ title, payment, form, amount, from, to, onRetry }: Props<Values>) {
  const { t } = useTexts();
  const kyc = useService(KYCService);
  const user = useValue(useService(UserService).user);
  const { acceptedLate } = useService(Payments);
  // Some users type a slow payment again and tap until the button reacts. They may have begun only, or be about to.
  const empty = useEffectEvent(({ path, body }: Payment) => {
    // On the way to "1,150", "1,1" is read as 1.1.
    const digits = (text: unknown): string => String(text).replace('.', '');
    const typed = amountOf(payment);
    const isOther = typed.gt(0) && !digits(body.amount).startsWith(digits(typed.toFixed()));
    if (isOther || !path.startsWith(payment.kind)) return;
    amount.onChange('');
    // Digits that were still to come would be an amount of their own.
    if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
  });
  useEffect(() => {
    const source = acceptedLate.subscribe((accepted) => empty(accepted));
    return () => source.unsubscribe();
  }, [acceptedLate]);
  return (
    <Form isPage form={form} isSentByButton>
      <SupportScreen
        title={title}
        screenName={payment.kind}
        footer={mayBePossible(payment) && <ConfirmButton isReady={isReady(payment)} isBusy={form.isBusy} />}
      >
        <div className={styles.content}>
          <fieldset className={styles.ends} disabled={form.isBusy}>
            <PaymentCard from={from} to={to} />
          </fieldset>
          <PaymentAmount form={payment} field={amount} user={user} isDisabled={form.isBusy} onRetry={onRetry} onStep={kyc.takeStep} />
          {payment.isArrivalNew && <Notice isReply>{t('payment_received_amount_changed')}</Notice>}
          {payment.ended
            .filter(({ isDown }) => !isDown)
            .map((ended) => (
              <EndedPaymentNotice key={JSON.stringify(ended.payment.body)} ended={ended} />
            ))}
          <PaymentNotice isHeldBack={!form.isBusy} />
        </div>
      </SupportScreen>
    </Form>
  );
}
