import { ServiceKey } from '../../core/container';
import type { DepositKycInfo } from './createDeposit';
import type { DepositFormData } from './depositForm';

/** A deposit that the broker has accepted, but that is not paid yet. */
export interface RequestedDeposit {
  readonly reply: DepositKycInfo;
  /** What the user has confirmed. */
  readonly data: DepositFormData;
  /** Where the payment page returns to. */
  readonly returnUrl: string;
}

/**
 * Deposits whose liveness check the user has completed while the broker's result is missing, by what they have entered. The next
 * attempt continues with them, even after a visit to another page.
 */
export const FinishedChecksKey = new ServiceKey<Map<string, RequestedDeposit>>('FinishedChecks');
