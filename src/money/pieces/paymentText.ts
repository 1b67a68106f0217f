import { formatDate } from '../../l10n/dates';
import type { TextsInUse } from '../../l10n/texts';
import { refusalText } from '../model/paymentFailure';
import type { EndedPayment } from '../model/payments';

/** What has become of a payment, in words. */
export function paymentText({ t, message }: Pick<TextsInUse, 't' | 'message'>, ended: EndedPayment): string {
  const { state, acceptedBefore } = ended;
  const { name: payment } = ended.payment;
  if (acceptedBefore) return t('payment_accepted_before', { payment, time: formatDate(acceptedBefore, 'time') });
  if (state === 'accepted') return t('payment_accepted', { payment });
  if (state === 'unclear') return t('payment_outcome_unknown', { payment });
  return message(refusalText('payment_refused', ended.failure, payment)).trim();
}
