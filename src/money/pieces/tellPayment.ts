import { mapErrorToFailure } from '../../core/failures';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { toasts } from '../../design/feedback/toasts';
import type { TextsInUse } from '../../l10n/texts';
import type { EndedPayment } from '../model/payments';

interface Services {
  readonly texts: TextsInUse;
  readonly navigation: Pick<Navigation, 'push'>;
}

/**
 * Shows what has become of a payment to users who are not on its form. `isInstead`: the payment that they have just confirmed
 * was not sent because of this one. Tapping the message opens the history.
 */
export function tellPayment({ texts: { t, message }, navigation }: Services, ended: EndedPayment, isInstead = false): void {
  const { state, failure } = ended;
  const { accountId, name: payment } = ended.payment;
  const history = routes.historyActivities.location({ accountId });
  const text = {
    accepted: () => t(isInstead ? 'payment_accepted_elsewhere' : 'payment_accepted', { payment }),
    unclear: () => t('payment_outcome_unknown', { payment }),
    refused: () => t('payment_refused', { payment, reason: failure === undefined ? '' : message(mapErrorToFailure(failure).l10n) }).trim(),
  }[state]();
  const tone = { accepted: isInstead ? 'plain' : 'success', unclear: 'error', refused: 'error' } as const;
  toasts.show({ text, tone: tone[state], about: history, onPress: () => navigation.push(history) });
}
