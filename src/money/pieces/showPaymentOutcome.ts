import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { toasts } from '../../design/feedback/toasts';
import { formatDate } from '../../l10n/dates';
import type { TextsInUse } from '../../l10n/texts';
import type { EndedPayment } from '../model/payments';
import { paymentText } from './paymentText';

interface Services {
  readonly texts: TextsInUse;
  readonly navigation: Pick<Navigation, 'push'>;
}

/**
 * Shows what has become of a payment to users who are not on its form. `isInstead`: the payment that they have just confirmed
 * was not sent because of this one. Tapping the message opens the history.
 */
export function showPaymentOutcome({ texts, navigation }: Services, ended: EndedPayment, isInstead = false): void {
  const { state, payment, acceptedBefore, at } = ended;
  const history = routes.historyActivities.location({ accountId: payment.accountId });
  const text =
    isInstead && state === 'accepted' ? texts.t('payment_accepted_elsewhere', { payment: payment.name }) : paymentText(texts, ended);
  const date = at && !isInstead ? `\n${formatDate(at, 'timeAndDay')}` : '';
  const tone = { accepted: isInstead || acceptedBefore ? 'plain' : 'success', unclear: 'error', refused: 'error' } as const;
  toasts.show({ text: text + date, tone: tone[state], about: history, isOutcome: true, onPress: () => navigation.push(history) });
}
