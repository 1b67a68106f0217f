import { isBrokerDown } from '../../backend/http/callOutcome';
import {
  type AppException,
  type L10NMessage,
  mapErrorToFailure,
  noInternet,
  serviceUnavailable,
  unknownError,
  withMessage,
} from '../../core/failures';
import type { EndedPayment } from './payments';

/** The general text names a wrong remedy, and a bar above all pages says that there is no internet. */
const unsaid: readonly string[] = [unknownError.l10NKey, noInternet.l10NKey];

function reasonOf(failure: unknown): L10NMessage | undefined {
  if (failure === undefined) return undefined;
  const { l10n } = mapErrorToFailure(failure);
  if (!unsaid.includes(l10n.l10NKey)) return l10n;
  return isBrokerDown(failure) ? serviceUnavailable : undefined;
}

/** Says that no money has moved, and why if that is known. `names`: what the text names before the reason. */
export function refusalText(l10NKey: 'payment_refused' | 'deposit_refused', failure: unknown, ...names: readonly string[]): L10NMessage {
  const reason = reasonOf(failure);
  return { l10NKey, defaultValue: '', args: reason ? names : [...names, ''], reason };
}

/** What the form says if the broker has refused a payment, or is down. */
export function paymentFailure({ payment, state, failure }: EndedPayment): AppException {
  const cause = mapErrorToFailure(failure);
  return withMessage(
    cause,
    state === 'refused' ? refusalText('payment_refused', failure, payment.name) : (reasonOf(failure) ?? cause.l10n),
  );
}
