import type { Client, StoredDocument } from '../clients/state';
import { checkStatus } from '../clients/verification';
import { Failure } from '../http/failure';
import type { Routes } from '../http/routes';
import type { World } from '../world';
import { address, bankCard, documentCategory, documentSettingsJson, identity } from './documentTypes';

const maxBytes = 10 * 1024 * 1024;

export function documentRoutes(routes: Routes, { store, verification }: World): void {
  routes.user('GET', '/api/personal/v1/documents/settings', documentSettingsJson);

  routes.user('GET', '/api/personal/v1/documents', ({ client }) => client.documents.map(documentJson));

  routes.user('POST', '/api/personal/v1/documents', async ({ client, request }) => {
    if (!(request.body instanceof FormData)) throw new Failure(400, 'multipart/form-data is expected.');
    const form = request.body;
    const category = documentCategory(Number(form.get('DocumentCategoryId')));
    if (!category) throw Failure.field('DocumentCategoryId', 'incorrect_document_category');
    const type = category.types.find(({ id }) => id === Number(form.get('DocumentTypeId')));
    if (!type) throw Failure.field('DocumentTypeId', 'incorrect_document_type');
    const files = form.getAll('Files').filter((file) => file instanceof File);
    if (files.length === 0) throw Failure.field('Files', 'not_null_restriction', { attribute: 'Files' });
    if (files.length > type.count) throw Failure.field('Files', 'file_max_count_restriction');
    if (files.some(({ size }) => size > maxBytes)) throw Failure.field('Files', 'file_max_size_restriction');
    const contents = await Promise.all(
      files.map(async (file) => ({ name: file.name, content: Buffer.from(await file.arrayBuffer()).toString('base64') })),
    );
    // No `await` from here on, so that concurrent uploads of the same document store it once.
    forgetOutdated(client, category.id);
    if (client.documents.some(({ typeId }) => typeId === type.id)) throw Failure.field('DocumentTypeId', 'document_already_exists');

    const stored: StoredDocument = {
      id: `doc-${store.next('document')}`,
      categoryId: category.id,
      typeId: type.id,
      files: contents.map((file) => ({ id: `file-${store.next('file')}`, ...file })),
      ...(category.id === bankCard && { bank: { name: text(form, 'bankName'), number: text(form, 'documentNumber') } }),
    };
    client.documents.push(stored);
    if (category.id === bankCard) verification.start(client, 'bankCardStatus', outcome([stored]));
    else if (client.statusNumber === checkStatus.none && provesAll(client))
      verification.start(client, 'statusNumber', outcome(client.documents));
    return documentJson(stored);
  });

  routes.user('GET', '/api/personal/v1/document-files/:fileId', (call) => {
    const file = call.client.documents.flatMap(({ files }) => files).find(({ id }) => id === call.parameter('fileId'));
    if (!file) throw new Failure(404);
    const content = Buffer.from(file.content, 'base64');
    call.reply.type(pictureType(content)).header('x-content-type-options', 'nosniff');
    return content;
  });
}

const text = (form: FormData, name: string): string => String(form.get(name) ?? '');

const isCard = (categoryId: number): boolean => categoryId === bankCard;

/** Rejected and expired documents may be uploaded again: the first new one replaces them all. */
function forgetOutdated(client: Client, categoryId: number): void {
  const field = isCard(categoryId) ? 'bankCardStatus' : 'statusNumber';
  if (client[field] !== checkStatus.rejected && !hasExpired(client, categoryId)) return;
  client.documents = client.documents.filter((document) => isCard(document.categoryId) !== isCard(categoryId));
  client[field] = checkStatus.none;
}

/** Complete documents are checked at once, and an approved card allows withdrawals, unless they have expired. */
function hasExpired(client: Client, categoryId: number): boolean {
  if (isCard(categoryId)) return client.bankCardStatus === checkStatus.approved && !client.destinations.includes('bank');
  return client.statusNumber === checkStatus.none && provesAll(client);
}

const old = (categoryId: number, typeId: number): StoredDocument => {
  const emptyPicture = 'R0lGODlhAQABAAAAACw=';
  return { id: `old-${typeId}`, categoryId, typeId, files: [{ id: `old-file-${typeId}`, name: 'old.gif', content: emptyPicture }] };
};
const oldDocuments = { identity: [old(identity, 11), old(address, 1)], card: [old(bankCard, 14)] };

/** The seed data verifies clients who have sent nothing. Before their documents can expire, there have to be some. */
export function addOldDocuments(client: Client, kind: keyof typeof oldDocuments): void {
  const isThere = client.documents.some(({ categoryId }) => isCard(categoryId) === (kind === 'card'));
  if (!isThere) client.documents.push(...oldDocuments[kind]);
}

function provesAll({ documents }: Client): boolean {
  const has = (categoryId: number): boolean => documents.some((document) => document.categoryId === categoryId);
  const isEnough = ({ categoryId, typeId }: StoredDocument): boolean =>
    documentCategory(categoryId)?.types.some((type) => type.id === typeId && type.enoughForVerification) ?? false;
  return documents.some(isEnough) || (has(identity) && has(address));
}

/** Pictures with "reject" in their name are rejected, to test how the app handles it. */
function outcome(documents: readonly StoredDocument[]): number {
  return documents.some(({ files }) => files.some(({ name }) => name.includes('reject'))) ? checkStatus.rejected : checkStatus.approved;
}

function documentJson({ id, categoryId, typeId, files }: StoredDocument): object {
  return { id, categoryId, typeId, files: files.map((file) => ({ id: file.id, name: file.name })) };
}

function pictureType(content: Buffer): string {
  if (content.subarray(0, 4).toString('latin1') === '\x89PNG') return 'image/png';
  if (content.subarray(0, 4).toString('latin1') === 'GIF8') return 'image/gif';
  if (content.subarray(8, 12).toString('latin1') === 'WEBP') return 'image/webp';
  return 'image/jpeg';
}
