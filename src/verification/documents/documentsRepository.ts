import { HttpsException, namedException } from '../../backend/http/failures';
import type { HttpClient } from '../../backend/http/httpClient';
import { readFile } from '../../backend/http/readFile';
import { as, asFirstError, type Refusal } from '../../backend/http/refusals';
import { documentForm } from './documentForm';
import {
  type DocumentCategorySettings,
  type DocumentTypeSettings,
  isWhole,
  readDocument,
  readDocuments,
  readDocumentsSettings,
  type UserVerifyDocument,
} from './documents';

/** The broker already has a document of this type. */
const DocumentExistsException = namedException('DocumentExistsException');

const uploadRefusals: readonly Refusal[] = [
  { status: 400, entry: 'document_already_exists', failure: as(DocumentExistsException) },
  { status: 400, failure: asFirstError(HttpsException) },
];

/** Required and uploaded documents. */
export class DocumentsRepository {
  readonly #client: Pick<HttpClient, 'send'>;

  constructor(client: Pick<HttpClient, 'send'>) {
    this.#client = client;
  }

  getDocumentsSettings(): Promise<readonly DocumentCategorySettings[]> {
    return this.#client.send({ area: 'personal', path: 'documents/settings', bearer: 'user', refresh: true }, readDocumentsSettings);
  }

  getDocuments(): Promise<readonly UserVerifyDocument[]> {
    return this.#client.send({ area: 'personal', path: 'documents', bearer: 'user', refresh: true }, readDocuments);
  }

  /** The document may exist already because an earlier response was lost: then that one is returned. */
  async uploadDocument(categoryId: number, type: DocumentTypeSettings): Promise<UserVerifyDocument> {
    const body = documentForm(categoryId, type);
    try {
      return await this.#client.send(
        { area: 'personal', path: 'documents', method: 'POST', body, bearer: 'user', refusals: uploadRefusals },
        readDocument,
      );
    } catch (error) {
      if (!(error instanceof DocumentExistsException)) throw error;
      const isSame = (each: UserVerifyDocument): boolean =>
        each.categoryId === categoryId && each.typeId === type.id && isWhole(each, type);
      const stored = (await this.getDocuments()).find(isSame);
      if (!stored) throw error;
      return stored;
    }
  }

  /** Bound, so that it can be passed on. */
  readonly loadPicture = (fileId: string): Promise<Blob> =>
    this.#client.send(
      { area: 'personal', path: `document-files/${encodeURIComponent(fileId)}`, bearer: 'user', refresh: true, answer: 'file' },
      readFile,
    );
}
