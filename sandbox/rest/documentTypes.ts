interface DocumentType {
  readonly id: number;
  readonly count: number;
  /** An identity document that also proves the address. */
  readonly enoughForVerification: boolean;
  readonly isInfoRequired: boolean;
  readonly title: string;
  readonly key: string;
  readonly described?: true;
}

interface DocumentCategory {
  readonly id: number;
  readonly title: string;
  readonly key: string;
  readonly types: readonly DocumentType[];
}

export const identity = 1;
export const bankCard = 2;
export const address = 3;

const ofPerson = { count: 2, enoughForVerification: false, isInfoRequired: true };
const ofAddress = { count: 1, enoughForVerification: false, isInfoRequired: false };

const asked: readonly DocumentCategory[] = [
  {
    id: identity,
    title: 'Proof of identity',
    key: 'id_card',
    types: [
      { ...ofPerson, id: 11, title: 'Passport', key: 'passport' },
      { ...ofPerson, id: 10, enoughForVerification: true, title: 'National ID card', key: 'national_id_card' },
      { ...ofPerson, id: 3, title: 'Driver license', key: 'driver_license' },
    ],
  },
  {
    id: address,
    title: 'Proof of address',
    key: 'poa',
    types: [
      { ...ofAddress, id: 1, title: 'Bank statement', key: 'bank_statement', described: true },
      { ...ofAddress, id: 12, title: 'Utility bill', key: 'utility_bill' },
    ],
  },
];

/** The app knows the bank card's document type without asking. */
const all: readonly DocumentCategory[] = [
  ...asked,
  { id: bankCard, title: 'Bank card', key: 'bank_card', types: [{ ...ofPerson, id: 14, title: 'Bank card', key: 'bank_card' }] },
];

export const documentCategory = (id: number): DocumentCategory | undefined => all.find((category) => category.id === id);

export function documentSettingsJson(): object[] {
  return asked.map(({ id, title, key, types }) => ({
    categoryId: id,
    title,
    titleLocalization: { key: `document_category_title_${key}` },
    required: true,
    types: types.map((type) => {
      const text = { title: type.title, titleLocalization: { key: `document_type_title_${type.key}` } };
      const { id: typeId, count, enoughForVerification, isInfoRequired } = type;
      return { id: typeId, count, enoughForVerification, isInfoRequired, tip: '', ...text, ...(type.described && { description: text }) };
    }),
  }));
}
