/*
 * Checks the document rules from the broker's raw settings to the finished upload form. The
 * settings in `asked` are the common starting point: stored files are applied to them to find the
 * next due category, and pictures and field values are put in to build a request. The fill steps
 * and field errors are tested on their own, without these settings.
 */
import { expect, it } from 'vitest';
import { documentFieldError, nextFillStep, noExpiryDate, type VerificationDocFillStep } from './documentFields';
import { documentForm } from './documentForm';
import { dueCategory, paymentVerificationCategory, readDocument, readDocumentsSettings, withDocument, withStoredFiles } from './documents';

/**
 * `enoughForVerification` is what sets this card apart from the passport: two stored pictures of
 * it leave nothing due, while a complete passport still leaves the address.
 */
const idCard = { id: 10, count: 2, enoughForVerification: true, title: 'National ID card' };
/**
 * Mixes usable entries with ones that must be dropped: type 9 has no count, one type is a string
 * and one category is null. Two categories remain, at positions 0 and 1.
 */
const asked = readDocumentsSettings([
  { categoryId: 1, title: 'Proof of identity', types: [{ id: 11, count: 2 }, idCard, { id: 9 }, 'nonsense'] },
  null,
  { categoryId: 3, types: [{ id: 12, count: 1, files: null }] },
]);

/**
 * `stored(1, 11, 3)` gives three files with the ids 1 to 3, named `0.jpg` to `2.jpg`.
 */
const stored = (categoryId: number, typeId: number, files: number) =>
  readDocument({
    id: 1,
    categoryId,
    typeId,
    files: Array.from({ length: files }, (_, index) => ({ id: index + 1, name: `${index}.jpg` })),
  });

it('offers no document without pictures, because it would count as sent', () => {
  expect(asked.map(({ types }) => types.map(({ id, pictures }) => [id, pictures.length]))).toEqual([
    [
      [11, 2],
      [10, 2],
    ],
    [[12, 1]],
  ]);
});

// The last column is a position in `asked`, not a category id: 0 is identity, 1 is address and
// undefined means that nothing is left. One file too many still completes the passport, but one
// too few does not.
it.each([
  ['nothing', [], 0],
  ['half a passport, which cannot be completed', [stored(1, 11, 1)], 1],
  ['a passport with a picture too many', [stored(1, 11, 3)], 1],
  ['a card that proves the address too', [stored(1, 10, 2)], undefined],
  ['such a card after a passport', [stored(1, 11, 2), stored(1, 10, 2)], undefined],
  ['a bill before the passport', [stored(3, 12, 1)], 0],
  ['both', [stored(1, 11, 2), stored(3, 12, 1)], undefined],
  ['something nobody asked for', [stored(7, 11, 2), readDocument({ files: [{ id: 'x' }] })], 0],
])('after %s the next verification step is %s', (_, documents, due) => {
  // The documents are applied one after another. The rows share `asked`, so `withStoredFiles` must
  // return new settings and leave its input as it was.
  expect(dueCategory(documents.reduce(withStoredFiles, asked))).toBe(due);
});

it.each([
  [1, 11, ['images', 'fields']],
  [2, 14, ['images', 'fields', 'extraFields']],
  [3, 12, ['images']],
])('a document %i/%i is filled in by its steps', (categoryId, typeId, steps) => {
  const taken: VerificationDocFillStep[] = [];
  // Ends when no later step has fields. Since `nextFillStep` only looks forward, the loop runs
  // three times at most.
  for (let step: VerificationDocFillStep | undefined = 'images'; step; step = nextFillStep(categoryId, typeId, step)) taken.push(step);
  expect(taken).toEqual(steps);
});

it.each([
  ['string', '  ', 'verification_doc_fields_page_empty_warning'],
  ['date', '', 'verification_doc_fields_page_empty_warning'],
  ['date', '2030-05-16', 'verification_doc_fields_page_expired_date_warning'],
  ['date', '2030-05-17', undefined],
  ['date', noExpiryDate, undefined],
  ['country', '', 'country_selection_title'],
] as const)('a %s field with "%s"', (kind, value, error) => {
  expect(documentFieldError(kind, value, '2030-05-17')).toBe(error);
});

it('uploads the parts of a document in order, with dates and files in the broker’s format', async () => {
  const picture = new Blob(['…'], { type: 'image/jpeg' });
  // One value for each rule of the form: spaces are trimmed, an empty value is left out, a date
  // gets its time, and a key without a descriptor is not sent.
  const fieldValues = { documentName: ' Omar ', documentNumber: '', expirationDate: noExpiryDate, other: 'x' };
  // Both pictures have the same name on purpose of the check below: appending to a form keeps both
  // entries instead of replacing the first.
  const [identity] = withDocument(asked, { categoryId: 1, typeId: 10 }, () => ({
    pictures: [
      { name: 'a.jpg', picture },
      { name: 'a.jpg', picture },
    ],
    fieldValues,
  }));
  const card = identity?.types.find(({ id }) => id === 10);
  // If the card is not found, the empty list fails the comparison below.
  const parts = card ? [...documentForm(1, card)] : [];
  expect(parts.map(([name, value]) => [name, value instanceof File ? `${value.name} ${value.type}` : value])).toEqual([
    ['DocumentCategoryId', '1'],
    ['DocumentTypeId', '10'],
    ['Files', 'a.jpg application/octet-stream'],
    ['Files', 'a.jpg application/octet-stream'],
    ['documentName', 'Omar'],
    ['expirationDate', '2999-12-12T23:59:59'],
  ]);
  // These types have picture slots without pictures, so building the form throws instead of giving
  // an incomplete request.
  expect(() => paymentVerificationCategory.types.map((type) => documentForm(2, type))).toThrow('missing');
});
