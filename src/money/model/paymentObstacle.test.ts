import { expect, it } from 'vitest';
import { decimal } from '../../core/decimal';
import { testAccount } from '../../testing/testAccount';
import type { PaymentForm } from './paymentForm';
import { paymentObstacle } from './paymentObstacle';

it.each([
  ['account_not_verified', {}, { text: 'withdraw_not_allowed_for_non_approved_account', tone: 'pending' }],
  ['insufficient_funds', {}, { text: { l10NKey: 'payment_not_enough_funds', args: ['10 USD'] } }],
  ['restricted', { readOnly: true }, { text: 'account_status_message_read_only' }],
  ['restricted', {}, { text: 'withdraw_not_allowed_warning_message' }],
])('explains why nothing can be withdrawn: %s %j', (reason, account, notice) => {
  const limits = { isAllowed: false, reason, min: decimal(10), max: decimal(8), currency: 'USD' };
  const form = { kind: 'withdraw', from: testAccount(account), limits } as PaymentForm;
  expect(paymentObstacle(form, { statusNumber: 'processing' })).toMatchObject(notice);
});
