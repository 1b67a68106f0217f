import { amountWithCurrency } from '../../accounts/model/accountText';
import type { L10NMessage } from '../../core/failures';
import type { User } from '../../session/model/user';
import { type MoneyNotice, type PlainKey, unverifiedNotice } from '../../verification/model/moneyRules';
import { boundsOf, type PaymentForm } from './paymentForm';
import { isAccount } from './paymentLimits';

/** Why no money can be moved, from the broker's reason. Call it only when the limits are loaded. */
export function paymentObstacle(form: PaymentForm, user: Pick<User, 'statusNumber'> | undefined): MoneyNotice<PlainKey | L10NMessage> {
  const { kind, from, limits } = form;
  const { min } = boundsOf(form);
  if (limits?.reason === 'account_not_verified') return unverifiedNotice(kind, user);
  if (isAccount(from) && from.readOnly) return { text: 'account_status_message_read_only' };
  const isShort = limits?.isAllowed || limits?.reason === 'insufficient_funds';
  if (!isShort || !min) return { text: `${kind}_not_allowed_warning_message` };
  return { text: { l10NKey: 'payment_not_enough_funds', defaultValue: '', args: [amountWithCurrency(from, min)] } };
}
