import type { MessageKey } from '../../l10n/texts';
import { bankCard, identity } from './documentCategories';

/** Where the client is with one document. Steps that have nothing to ask are passed by. */
export type VerificationDocFillStep = 'images' | 'fields' | 'extraFields';

export interface DocumentFieldDescriptor {
  /** Its name on the wire. */
  readonly key: string;
  readonly label: Label;
  readonly kind: 'string' | 'date' | 'country';
  /** By which the phone offers what it knows. */
  readonly autoComplete?: 'name' | 'given-name' | 'family-name';
  /** Written in capitals. */
  readonly isCode?: boolean;
}

type Label = Extract<MessageKey, `verification_doc_field_name_${string}`>;

/** What was typed, by field: texts as they are, dates as `2030-05-17`, countries by their English name. */
export type DocumentFieldValues = Readonly<Record<string, string>>;

/** Stands for a document that does not expire. */
export const noExpiryDate = '2999-12-12';

const text = (
  key: string,
  label: Label,
  typing: Pick<DocumentFieldDescriptor, 'autoComplete' | 'isCode'> = {},
): DocumentFieldDescriptor => ({ key, label, kind: 'string', ...typing });

const numberAndExpiry: readonly DocumentFieldDescriptor[] = [
  text('documentNumber', 'verification_doc_field_name_document_number', { isCode: true }),
  { key: 'expirationDate', label: 'verification_doc_field_name_expiry_date', kind: 'date' },
];

const idCardFields = [text('documentName', 'verification_doc_field_name_document_name', { autoComplete: 'name' }), ...numberAndExpiry];

const identityFields = [
  text('firstName', 'verification_doc_field_name_first_name', { autoComplete: 'given-name' }),
  text('lastName', 'verification_doc_field_name_last_name', { autoComplete: 'family-name' }),
  ...numberAndExpiry,
];

const bankFields = [
  text('bankName', 'verification_doc_field_name_bank_name'),
  text('documentNumber', 'verification_doc_field_name_bank_account_number', { isCode: true }),
  text('swiftCode', 'verification_doc_field_name_bic_swift_code', { isCode: true }),
];

const bankAddressFields: readonly DocumentFieldDescriptor[] = [
  text('paymentAddress', 'verification_doc_field_name_bank_address'),
  text('paymentCity', 'verification_doc_field_name_city'),
  { key: 'paymentCountry', label: 'verification_doc_field_name_payment_country', kind: 'country' },
];

const idCard = 10;

/** What is asked of a document in this step. */
export function documentFields(categoryId: number, typeId: number, step: VerificationDocFillStep): readonly DocumentFieldDescriptor[] {
  if (categoryId === bankCard && step !== 'images') return step === 'fields' ? bankFields : bankAddressFields;
  if (categoryId !== identity || step !== 'fields') return [];
  return typeId === idCard ? idCardFields : identityFields;
}

const steps: readonly VerificationDocFillStep[] = ['images', 'fields', 'extraFields'];

/** None after the last one: the document is complete. */
export const nextFillStep = (categoryId: number, typeId: number, step: VerificationDocFillStep): VerificationDocFillStep | undefined =>
  steps.slice(steps.indexOf(step) + 1).find((each) => documentFields(categoryId, typeId, each).length > 0);

/** Each of them leads back to the one before. */
export const previousFillStep = (step: VerificationDocFillStep): VerificationDocFillStep | undefined => steps[steps.indexOf(step) - 1];

/** `today` as `2030-05-17`, on the client's own calendar. */
export function documentFieldError(kind: DocumentFieldDescriptor['kind'], value: string, today: string) {
  if (value.trim() === '') return kind === 'country' ? 'country_selection_title' : 'verification_doc_fields_page_empty_warning';
  return kind === 'date' && value < today ? 'verification_doc_fields_page_expired_date_warning' : undefined;
}
