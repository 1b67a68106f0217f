import type { L10NMessage } from '../../core/failures';
import { isObject, type JsonObject, optional, optionalBool, optionalText, partialList, readableList, required } from '../../core/wire/json';
import { readMessage } from '../../core/wire/readMessage';
import { bankCard } from './documentCategories';
import type { DocumentFieldValues } from './documentFields';

/** One side or page of a document. */
export interface DocumentPictureSlot {
  /** File id, once the broker has it. */
  readonly id?: string | undefined;
  readonly name: string;
  /** The new picture. Kept in memory only, and sent to nobody but the broker. */
  readonly picture?: Blob | undefined;
}

/** A document type with the user's input. */
export interface DocumentTypeSettings {
  readonly id: number;
  readonly title: L10NMessage;
  readonly description: L10NMessage | undefined;
  /** Also proves the address. */
  readonly enoughForVerification: boolean;
  /** One entry per required picture. */
  readonly pictures: readonly (DocumentPictureSlot | undefined)[];
  readonly fieldValues: DocumentFieldValues;
}

/** Something to prove, with the documents that are accepted for it. */
export interface DocumentCategorySettings {
  readonly categoryId: number;
  readonly title: L10NMessage;
  readonly types: readonly DocumentTypeSettings[];
}

/** Identifies a document. */
export interface DocumentKey {
  readonly categoryId: number;
  readonly typeId: number;
}

/** A document stored by the broker. */
export interface UserVerifyDocument extends DocumentKey {
  readonly files: readonly { readonly id: string; readonly name: string }[];
}

const readTitle = (json: JsonObject): L10NMessage => readMessage(json.title, json.titleLocalization);

/** Upper limit, so that a wrong number cannot fill the page. */
const maxPictures = 10;

export const emptySlots = (count: number): readonly undefined[] =>
  new Array<undefined>(Math.min(Math.max(count, 0), maxPictures)).fill(undefined);

function readType(value: unknown): DocumentTypeSettings {
  const json = required(value, 'map', 'DocumentTypeSettings');
  return {
    id: required(json.id, 'int', 'DocumentTypeSettings.id'),
    title: readTitle(json),
    description: isObject(json.description) ? readTitle(json.description) : undefined,
    enoughForVerification: optionalBool(json.enoughForVerification) ?? false,
    pictures: emptySlots(optional(json.count, 'int', 'DocumentTypeSettings.count') ?? 0),
    fieldValues: {},
  };
}

const records = (value: unknown, method: string): JsonObject[] => required(value, 'list', method).filter(isObject);

export const readDocumentsSettings = (value: unknown): readonly DocumentCategorySettings[] =>
  records(value, 'DocumentCategorySettings').map((json) => ({
    categoryId: required(json.categoryId, 'int', 'DocumentCategorySettings.categoryId'),
    title: readTitle(json),
    types: partialList(json.types, readType, 'DocumentCategorySettings.types')
      // A document without pictures would count as uploaded.
      .filter(({ pictures }) => pictures.length > 0),
  }));

/** Matches no requested document. */
const unknownId = -1;

export function readDocument(value: unknown): UserVerifyDocument {
  const json = required(value, 'map', 'UserVerifyDocument');
  return {
    categoryId: optional(json.categoryId, 'int', 'UserVerifyDocument.categoryId') ?? unknownId,
    typeId: optional(json.typeId, 'int', 'UserVerifyDocument.typeId') ?? unknownId,
    files: records(json.files, 'UserVerifyDocument.files').map(({ id, name }) => ({
      id: optionalText(id) ?? '',
      name: optionalText(name) ?? '',
    })),
  };
}

export const readDocuments = (value: unknown): readonly UserVerifyDocument[] => readableList(value, readDocument, 'documents');

const paymentVerification: L10NMessage = { l10NKey: 'payment_verification', defaultValue: 'Payment verification' };

export const bankCardDocument: DocumentKey = { categoryId: bankCard, typeId: 14 };

/** Defined here, because the broker only lists proofs of identity and address. */
export const paymentVerificationCategory: DocumentCategorySettings = {
  categoryId: bankCard,
  title: paymentVerification,
  types: [
    {
      id: bankCardDocument.typeId,
      title: paymentVerification,
      description: { l10NKey: 'verification_doc_description_bank_card', defaultValue: 'Upload an image of your bank card' },
      enoughForVerification: true,
      pictures: emptySlots(2),
      fieldValues: {},
    },
  ],
};

/** Uploaded. The broker accepts each document once, even if it has only one side of it. */
export const isComplete = ({ pictures }: DocumentTypeSettings): boolean => pictures.some((slot) => slot?.id);

/** All pictures are ready to be sent. */
export const isFilled = ({ pictures }: DocumentTypeSettings): boolean => pictures.length > 0 && pictures.every((slot) => slot?.picture);

/** Index of the next proof; undefined if none is left. */
export function dueCategory(categories: readonly DocumentCategorySettings[]): number | undefined {
  const sent = categories.map(({ types }) => types.filter(isComplete));
  if (sent.flat().some(({ enoughForVerification }) => enoughForVerification)) return undefined;
  const due = sent.findIndex(({ length }) => length === 0);
  return due < 0 ? undefined : due;
}

/** Returns the categories with one document changed. */
export const withDocument = (
  categories: readonly DocumentCategorySettings[],
  { categoryId, typeId }: DocumentKey,
  change: (type: DocumentTypeSettings) => Partial<DocumentTypeSettings>,
): readonly DocumentCategorySettings[] =>
  categories.map((category) =>
    category.categoryId !== categoryId
      ? category
      : { ...category, types: category.types.map((type) => (type.id === typeId ? { ...type, ...change(type) } : type)) },
  );

/** Puts the uploaded files into their slots. There may be more files than slots. */
export const withStoredFiles = (categories: readonly DocumentCategorySettings[], document: UserVerifyDocument) =>
  withDocument(categories, document, ({ pictures }) =>
    document.files.some(({ id }) => id) ? { pictures: pictures.map((_, index) => document.files[index]) } : {},
  );
