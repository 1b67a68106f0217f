import type { L10NMessage } from '../../core/failures';
import { enumOrFirst, optional, optionalBool, optionalText, optionalTime, RequiredCastException, required } from '../../core/wire/json';
import { readMessage } from '../../core/wire/readMessage';

type UserStatus = 'pending' | 'processing' | 'approved' | 'rejected' | 'disabled';
type BankCardVerificationStatus = 'absent' | 'processing' | 'approved' | 'rejected';
/** Documents are uploaded manually, or requested by an identity check. */
type InspectionType = 'manual' | 'auto';

export interface User {
  readonly id: string;
  /** The application for real accounts is signed. */
  readonly isSigned: boolean;
  /** Country of the phone number. */
  readonly countryId: number;
  readonly residenceCountryId: number | undefined;
  /** Two letters, by residence. */
  readonly countryCode: string | undefined;
  readonly status: L10NMessage;
  readonly statusNumber: UserStatus;
  readonly bankCardStatus: BankCardVerificationStatus;
  readonly inspectionType: InspectionType;
  readonly hasLiveAccount: boolean;
  readonly defaultReferralCode: string | undefined;
  readonly accountModeId: number | undefined;
  readonly fullName: string | undefined;
  readonly phoneCode: string | undefined;
  readonly phone: string | undefined;
  readonly maskedPhone: string | undefined;
  readonly email: string | undefined;
  readonly maskedEmail: string | undefined;
  readonly avatarId: string | undefined;
  readonly registrationDate: Date | undefined;
}

const statuses = ['pending', 'processing', 'approved', 'rejected', 'disabled'] as const;
const cardStatuses = ['absent', 'processing', 'approved', 'rejected'] as const;
const inspections = ['manual', 'auto'] as const;

const text = (value: unknown): string | undefined => optionalText(value, 'readUser');

/** The first member if the broker sends none. */
const member = <Member>(value: unknown, members: readonly [Member, ...Member[]]): Member => enumOrFirst(value ?? 0, members, 'readUser');

const bool = (value: unknown): boolean | undefined => optionalBool(typeof value === 'string' ? value.toLowerCase() : value, 'readUser');

export function given<Value>(value: Value | undefined, key: string): Value {
  if (value === undefined) throw new RequiredCastException(`as required for method = readUser - "${key}" is missing`);
  return value;
}

export function readUser(json: unknown): User {
  const map = required(json, 'map', 'readUser');
  return {
    id: given(text(map.id), 'id'),
    isSigned: given(bool(map.isSigned), 'isSigned'),
    countryId: required(map.countryId, 'int', 'readUser'),
    residenceCountryId: optional(map.residenceCountryId, 'int', 'readUser'),
    countryCode: text(map.countryCode),
    status: readMessage(map.status, map.statusLocalization),
    statusNumber: member(map.statusNumber, statuses),
    bankCardStatus: member(map.bankCardStatus, cardStatuses),
    inspectionType: member(map.inspectionType, inspections),
    hasLiveAccount: bool(map.hasLiveAccount) ?? false,
    defaultReferralCode: text(map.defaultReferralCode),
    accountModeId: optional(map.accountModeId, 'int', 'readUser'),
    fullName: text(map.fullName),
    phoneCode: text(map.phoneCode),
    phone: text(map.phone),
    maskedPhone: text(map.maskedPhone),
    email: text(map.email),
    maskedEmail: text(map.maskedEmail),
    avatarId: text(map.avatarId),
    registrationDate: optionalTime(map.registrationDate, 'readUser'),
  };
}
