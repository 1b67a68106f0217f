import type { MessageKey } from '../../l10n/texts';
import type { User } from '../../session/model/user';

export type UserVerificationFlow = 'kyc' | 'payment';

/** Why money may not move, and what the client can do about it. */
export interface MoneyNotice {
  readonly title?: PlainKey;
  readonly text: PlainKey;
  /** None: nothing is wrong, something is missing. */
  readonly tone?: 'pending' | 'rejected';
  /** The missing step; none where only waiting or the broker's support helps. */
  readonly step?: { readonly label: PlainKey; readonly flow: UserVerificationFlow };
}

/** Only these stand in notices, so that the compiler knows them for texts without arguments. */
type PlainKey = Extract<
  MessageKey,
  | `payment_${string}`
  | `transfer_no${string}`
  | `withdraw_not_allowed_${string}`
  | 'deposit_last_liveness_failed_message'
  | 'profile_detail_verify_account'
>;

type Asked = Pick<User, 'statusNumber'>;

/** Proof of identity was never sent, or was turned down. */
export const needsApproval = (user: Asked | undefined): boolean => user?.statusNumber === 'pending' || user?.statusNumber === 'rejected';

const verify = { label: 'profile_detail_verify_account', flow: 'kyc' } as const;
const onlyVerified = { text: 'payment_system_unverified_chineese_user_warning', step: verify } as const;
const noWay: MoneyNotice = { text: 'payment_system_no_psp_warning' };

type KYCActionNotAllowedReason = 'noUser' | 'autoUserNotVerified' | 'manualUserNotVerified' | 'forcedDepositKycUserNotVerified';

interface Depositor {
  readonly user: Pick<User, 'statusNumber' | 'inspectionType'> | undefined;
  /** Two letters of the client's country; none when it is unknown. */
  readonly country: string | undefined;
  /** Countries whose clients are verified before their first deposit. */
  readonly forced: readonly string[];
}

/** What stands between a client and a deposit; nothing when they are verified. */
export function depositObstacle({ user, country, forced }: Depositor): KYCActionNotAllowedReason | undefined {
  if (!user) return 'noUser';
  if (!needsApproval(user)) return undefined;
  if (user.inspectionType === 'auto') return 'autoUserNotVerified';
  return country !== undefined && forced.includes(country) ? 'forcedDepositKycUserNotVerified' : 'manualUserNotVerified';
}

/** Before the broker is asked. Whoever is verified by documents may deposit first, except in some countries. */
export function depositNotice(depositor: Depositor): MoneyNotice | undefined {
  const obstacle = depositObstacle(depositor);
  if (obstacle === 'noUser') return noWay;
  return obstacle === 'autoUserNotVerified' || obstacle === 'forcedDepositKycUserNotVerified' ? onlyVerified : undefined;
}

/** After the broker refused a deposit, with its reason as it was sent. */
export function refusedDepositNotice(reason: string | undefined, user: Asked | undefined): MoneyNotice {
  if (reason === 'restricted') return { text: 'deposit_last_liveness_failed_message' };
  const step = needsApproval(user) ? { step: verify } : {};
  return { text: reason === 'account_not_verified' ? onlyVerified.text : noWay.text, ...step };
}

const addDetails = { label: 'payment_verification_required_button_title', flow: 'payment' } as const;

const cardNotices: Readonly<Record<User['bankCardStatus'], MoneyNotice>> = {
  absent: { title: 'payment_verification_required_title', text: 'payment_verification_required_message', step: addDetails },
  processing: { title: 'payment_verification_pending_title', text: 'payment_verification_pending_message', tone: 'pending' },
  approved: { title: 'payment_verification_pending_title', text: 'payment_verification_pending_message', tone: 'pending' },
  rejected: {
    title: 'payment_verification_rejected_title',
    text: 'payment_verification_rejected_message',
    tone: 'rejected',
    step: { ...addDetails, label: 'payment_verification_rejected_button_title' },
  },
};

/** In place of the ways to withdraw, while there are none. */
export function withdrawalNotice(user: Pick<User, 'statusNumber' | 'bankCardStatus'> | undefined): MoneyNotice {
  if (!needsApproval(user)) return cardNotices[user?.bankCardStatus ?? 'absent'];
  return { title: 'payment_verification_verify_user_title', text: 'payment_verification_verify_user_message', step: verify };
}

/** Asked before the broker is: it would refuse as well. */
export const transferNotice = (user: Asked | undefined): MoneyNotice | undefined =>
  needsApproval(user) ? { text: 'transfer_not_allowed_for_non_approved_account', step: verify } : undefined;
