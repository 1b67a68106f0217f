import type { IconName } from '../../design/icons/Icon';
import type { MessageKey } from '../../l10n/texts';

interface DocumentLook {
  readonly icon: IconName;
  /** Cards and passports are landscape, bills and statements portrait. */
  readonly shape: 'card' | 'page';
  /** Instruction for the picture, unless the broker sends one. */
  readonly ask?: PlainKey;
  /** Which documents are accepted. */
  readonly note: PlainKey;
  /** Labels of the pictures, if there are several. */
  readonly sides: readonly PlainKey[];
}

type PlainKey = Extract<MessageKey, `realaccount_${string}` | 'verification_bank_card_upload_note'>;

const bill = {
  icon: 'document',
  shape: 'page',
  note: 'realaccount_utility_bill_upload_note',
  sides: [],
} as const satisfies DocumentLook;

const card = {
  icon: 'idCard',
  shape: 'card',
  note: 'realaccount_upload_note',
  sides: ['realaccount_id_card_front', 'realaccount_id_card_back'],
} as const satisfies DocumentLook;

const statement: DocumentLook = { ...bill, icon: 'bank', note: 'realaccount_statement_upload_note' };

/** By the broker's number of the document type. */
const looks: Readonly<Record<number, DocumentLook>> = {
  1: { ...statement, ask: 'realaccount_statement_upload' },
  2: statement,
  3: { ...card, icon: 'driverLicense', ask: 'realaccount_license_upload' },
  4: statement,
  10: { ...card, ask: 'realaccount_id_card_upload' },
  11: {
    ...card,
    icon: 'passport',
    ask: 'realaccount_passport_upload',
    sides: ['realaccount_passport_first_page', 'realaccount_passport_address_page'],
  },
  12: { ...bill, icon: 'bill', ask: 'realaccount_utility_bill_upload' },
  13: { ...bill, icon: 'phone', ask: 'realaccount_phone_bill_upload', note: 'realaccount_phone_bill_upload_note' },
  14: { ...card, icon: 'card', note: 'verification_bank_card_upload_note' },
  15: card,
  16: card,
};

export const documentLook = (typeId: number): DocumentLook => looks[typeId] ?? bill;
