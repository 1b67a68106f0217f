/*
 * Describes which data a document needs and in which order its steps follow. `documentFields` maps
 * category, type and step to a list of descriptors, and an empty list is what makes `nextFillStep`
 * pass over a step. The same descriptors drive the request body, so a key changed here changes
 * what is sent.
 */
import type { MessageKey } from '../../l10n/texts';
import { bankCard, identity } from './documentCategories';

/** Steps for one document. Steps without fields are skipped. */
export type VerificationDocFillStep = 'images' | 'fields' | 'extraFields';

export interface DocumentFieldDescriptor {
  /** Key in requests. */
  readonly key: string;
  readonly label: Label;
  /**
   * Selects the check in `documentFieldError`, and `documentForm` adds an end-of-day time to
   * values of kind `date`.
   */
  readonly kind: 'string' | 'date' | 'country';
  /** Hint for autofill. */
  readonly autoComplete?: 'name' | 'given-name' | 'family-name';
  /** Typed in capitals. */
  readonly isCode?: boolean;
  /** Never stored on the device. */
  readonly isBankAccount?: boolean;
}

/**
 * Narrowed to the message keys with this prefix, so a label without a text fails to compile.
 */
type Label = Extract<MessageKey, `verification_doc_field_name_${string}`>;

/** Input by field: dates as `2030-05-17`, countries by English name. */
export type DocumentFieldValues = Readonly<Record<string, string>>;

/** Sent for documents that do not expire. */
export const noExpiryDate = '2999-12-12';

const text = (
  key: string,
  label: Label,
  typing: Pick<DocumentFieldDescriptor, 'autoComplete' | 'isCode' | 'isBankAccount'> = {},
): DocumentFieldDescriptor => ({ key, label, kind: 'string', ...typing });

const numberAndExpiry: readonly DocumentFieldDescriptor[] = [
  text('documentNumber', 'verification_doc_field_name_document_number', { isCode: true }),
  { key: 'expirationDate', label: 'verification_doc_field_name_expiry_date', kind: 'date' },
];

/**
 * An ID card takes the name as one field, while the other identity documents split it into first
 * and last name.
 */
const idCardFields = [text('documentName', 'verification_doc_field_name_document_name', { autoComplete: 'name' }), ...numberAndExpiry];

const identityFields = [
  text('firstName', 'verification_doc_field_name_first_name', { autoComplete: 'given-name' }),
  text('lastName', 'verification_doc_field_name_last_name', { autoComplete: 'family-name' }),
  ...numberAndExpiry,
];

/**
 * `documentNumber` is the key for the account number here, and for the number of the document in
 * the identity lists.
 */
const bankFields = [
  text('bankName', 'verification_doc_field_name_bank_name'),
  text('documentNumber', 'verification_doc_field_name_bank_account_number', { isCode: true, isBankAccount: true }),
  text('swiftCode', 'verification_doc_field_name_bic_swift_code', { isCode: true }),
];

const bankAddressFields: readonly DocumentFieldDescriptor[] = [
  text('paymentAddress', 'verification_doc_field_name_bank_address'),
  text('paymentCity', 'verification_doc_field_name_city'),
  { key: 'paymentCountry', label: 'verification_doc_field_name_payment_country', kind: 'country' },
];

const idCard = 10;

/** Fields of a document in this step. */
export function documentFields(categoryId: number, typeId: number, step: VerificationDocFillStep): readonly DocumentFieldDescriptor[] {
  // For bank cards the type id plays no part. Their `images` step falls through to the next line
  // and gets an empty list.
  if (categoryId === bankCard && step !== 'images') return step === 'fields' ? bankFields : bankAddressFields;
  if (categoryId !== identity || step !== 'fields') return [];
  return typeId === idCard ? idCardFields : identityFields;
}

/**
 * The order of this array is the order of the flow. From `images`, category 1 goes to `fields` and
 * then ends, category 2 goes through `fields` and `extraFields`, and category 3 ends at once.
 */
const steps: readonly VerificationDocFillStep[] = ['images', 'fields', 'extraFields'];

/** Undefined after the last one. */
export const nextFillStep = (categoryId: number, typeId: number, step: VerificationDocFillStep): VerificationDocFillStep | undefined =>
  steps.slice(steps.indexOf(step) + 1).find((each) => documentFields(categoryId, typeId, each).length > 0);

/**
 * For `images` the index is -1, which reads as undefined. No step is skipped on the way back,
 * which works because only bank cards have `extraFields`, and they have `fields` too.
 */
export const previousFillStep = (step: VerificationDocFillStep): VerificationDocFillStep | undefined => steps[steps.indexOf(step) - 1];

/** `today` as `2030-05-17`, in local time. */
export function documentFieldError(kind: DocumentFieldDescriptor['kind'], value: string, today: string) {
  if (value.trim() === '') return kind === 'country' ? 'country_selection_title' : 'verification_doc_fields_page_empty_warning';
  // Dates in this format sort as text in calendar order. With `today` at 2030-05-17, the value
  // 2030-05-16 is expired and 2030-05-17 still passes.
  return kind === 'date' && value < today ? 'verification_doc_fields_page_expired_date_warning' : undefined;
}
