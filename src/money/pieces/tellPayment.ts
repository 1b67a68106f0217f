import { mapErrorToFailure } from '../../core/failures';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { toasts } from '../../design/feedback/toasts';
import type { TextsInUse } from '../../l10n/texts';
import type { PaymentOutcome } from '../model/moneySender';
import type { Payment } from '../model/payment';

interface Services {
  readonly texts: TextsInUse;
  readonly navigation: Pick<Navigation, 'push'>;
}

/** Shows the outcome of a payment to a user who has left its form. Tapping the message opens the history. */
export function tellPayment({ texts: { t, message }, navigation }: Services, payment: Payment, outcome: PaymentOutcome): void {
  const history = routes.historyActivities.location({ accountId: payment.accountId });
  const { name } = payment;
  const text = {
    accepted: () => t('payment_accepted', { payment: name }),
    acceptedElsewhere: () => t('payment_accepted_elsewhere', { payment: name }),
    unknown: () => t('payment_outcome_unknown', { payment: name }),
    refused: () => {
      const reason = outcome.kind === 'refused' ? message(mapErrorToFailure(outcome.failure).l10n) : '';
      return t('payment_refused', { payment: name, reason });
    },
  }[outcome.kind]();
  const tone = { accepted: 'success', acceptedElsewhere: 'plain', unknown: 'error', refused: 'error' } as const;
  toasts.show({ text, tone: tone[outcome.kind], about: history, onPress: () => navigation.push(history) });
}
