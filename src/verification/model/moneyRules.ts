import type { MessageKey } from '../../l10n/texts';
import type { User } from '../../session/model/user';

export type UserVerificationFlow = 'kyc' | 'payment';

/** Why money cannot be moved, and what the user can do. */
export interface MoneyNotice<Text = PlainKey> {
  readonly title?: PlainKey;
  readonly text: Text;
  /** Undefined if something is missing, but nothing is wrong. */
  readonly tone?: 'pending' | 'rejected';
  /** The missing step; undefined if the user can only wait or contact support. */
  readonly step?: { readonly label: PlainKey; readonly flow: UserVerificationFlow };
}

/** Keys without arguments. Listed, because notices contain only these. */
export type PlainKey = Extract<
  MessageKey,
  | `payment_${string}`
  | `transfer_no${string}`
  | `withdraw_not_allowed_${string}`
  | 'deposit_last_liveness_failed_message'
  | 'profile_detail_verify_account'
  | 'account_status_message_read_only'
>;

type Asked = Pick<User, 'statusNumber'>;

/** The proof of identity is missing or was rejected. */
export const needsApproval = (user: Asked | undefined): boolean => user?.statusNumber === 'pending' || user?.statusNumber === 'rejected';

const verify = { label: 'profile_detail_verify_account', flow: 'kyc' } as const;
const onlyVerified = { text: 'payment_system_unverified_chineese_user_warning', step: verify } as const;
export const noPaymentSystems: MoneyNotice = { text: 'payment_system_no_psp_warning' };

type KYCActionNotAllowedReason = 'noUser' | 'autoUserNotVerified' | 'manualUserNotVerified' | 'forcedDepositKycUserNotVerified';

interface Depositor {
  readonly user: Pick<User, 'statusNumber' | 'inspectionType'> | undefined;
  /** Two letters; undefined while unknown. */
  readonly country: string | undefined;
  /** Countries in which users have to be verified before their first deposit. */
  readonly forced: readonly string[];
}

/** What prevents a deposit; undefined if the user is verified. */
export function depositObstacle({ user, country, forced }: Depositor): KYCActionNotAllowedReason | undefined {
  if (!user) return 'noUser';
  if (!needsApproval(user)) return undefined;
  if (user.inspectionType === 'auto') return 'autoUserNotVerified';
  return country !== undefined && forced.includes(country) ? 'forcedDepositKycUserNotVerified' : 'manualUserNotVerified';
}

/** Known without asking the broker. Users who are verified by documents may deposit first, except in some countries. */
export function depositNotice(depositor: Depositor): MoneyNotice | undefined {
  const obstacle = depositObstacle(depositor);
  if (obstacle === 'noUser') return noPaymentSystems;
  return obstacle === 'autoUserNotVerified' || obstacle === 'forcedDepositKycUserNotVerified' ? onlyVerified : undefined;
}

const addDetails = { label: 'payment_verification_required_button_title', flow: 'payment' } as const;

type Payer = Pick<User, 'statusNumber' | 'bankCardStatus'>;

/** Reason of a refused deposit, from the broker's code. */
export function refusedDepositNotice(reason: string | undefined, user: Payer | undefined): MoneyNotice {
  if (reason === 'restricted') return { text: 'deposit_last_liveness_failed_message' };
  // Disabled users have no documents in review.
  const isUnverified = reason === 'account_not_verified' && user?.statusNumber !== 'disabled';
  const { text } = isUnverified ? onlyVerified : noPaymentSystems;
  if (needsApproval(user)) return { text, step: verify };
  // The broker knows the user: what it misses is their bank card.
  const lacksCard = user?.statusNumber === 'approved' && (user.bankCardStatus === 'absent' || user.bankCardStatus === 'rejected');
  if (isUnverified && lacksCard) return { text, step: addDetails };
  return isUnverified ? { text: 'payment_documents_in_review', tone: 'pending' } : { text };
}

const noDetails: MoneyNotice = {
  title: 'payment_verification_required_title',
  text: 'payment_verification_required_message',
  step: addDetails,
};

const cardNotices: Readonly<Record<User['bankCardStatus'], MoneyNotice>> = {
  absent: noDetails,
  processing: { title: 'payment_verification_pending_title', text: 'payment_verification_pending_message', tone: 'pending' },
  // The approved details have expired.
  approved: noDetails,
  rejected: {
    title: 'payment_verification_rejected_title',
    text: 'payment_verification_rejected_message',
    tone: 'rejected',
    step: { ...addDetails, label: 'payment_verification_rejected_button_title' },
  },
};

/** Shown if there are no destinations for withdrawals. */
export function withdrawalNotice(user: Payer | undefined): MoneyNotice {
  if (!needsApproval(user)) return cardNotices[user?.bankCardStatus ?? 'absent'];
  return { title: 'payment_verification_verify_user_title', text: 'payment_verification_verify_user_message', step: verify };
}

/** After the documents were sent there is nothing left to do but wait. Waiting does not help disabled users. */
export function unverifiedNotice(kind: 'withdraw' | 'transfer', user: Asked | undefined): MoneyNotice {
  if (user?.statusNumber === 'disabled') return { text: `${kind}_not_allowed_warning_message` };
  return { text: `${kind}_not_allowed_for_non_approved_account`, ...(needsApproval(user) ? { step: verify } : { tone: 'pending' }) };
}

/** Shown without asking the broker, which would refuse as well. */
export const transferNotice = (user: Asked | undefined): MoneyNotice | undefined =>
  needsApproval(user) ? unverifiedNotice('transfer', user) : undefined;
