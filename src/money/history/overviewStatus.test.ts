import { expect, it } from 'vitest';
import { overviewStatus } from './overviewStatus';

it.each([
  [
    'a withdrawal that the finance department rejected',
    'withdraw',
    'financeRejected',
    false,
    'processing',
    'transaction_overview_withdraw_request_description',
  ],
  ['an abandoned deposit', 'deposit', 'unpaid', false, 'ended', 'transaction_status_name_unpaid'],
  ['a deposit that was just paid', 'deposit', 'unpaid', true, 'processing', 'transaction_overview_deposit_request_description'],
  ['a deposit that the user cancelled', 'deposit', 'cancelled', true, 'ended', 'transaction_status_name_cancelled'],
  ['an unknown status', 'transfer', undefined, false, 'processing', 'transaction_overview_transfer_request_description'],
] as const)('shows the status of %s', (_, type, status, isFresh, look, text) =>
  expect(overviewStatus({ type, status }, isFresh)).toEqual({ look, text }),
);
