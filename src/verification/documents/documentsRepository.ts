import { HttpsException, namedException } from '../../backend/http/failures';
import type { HttpClient } from '../../backend/http/httpClient';
import { readFile } from '../../backend/http/readFile';
import { as, asFirstError, type Refusal } from '../../backend/http/refusals';
import type { ApiRequest } from '../../backend/http/request';
import { documentForm } from './documentForm';
import {
  type DocumentCategorySettings,
  type DocumentTypeSettings,
  readDocument,
  readDocuments,
  readDocumentsSettings,
  type UserVerifyDocument,
} from './documents';

/** The broker already has a document of this type. */
const DocumentExistsFailure = namedException('DocumentExistsFailure');

type Upload = Pick<ApiRequest, 'requestId' | 'signal' | 'onProgress'>;

const uploadRefusals: readonly Refusal[] = [
  { status: 400, entry: 'document_already_exists', failure: as(DocumentExistsFailure) },
  { status: 400, failure: asFirstError(HttpsException) },
];

/** Required and uploaded documents. */
export class DocumentsRepository {
  readonly #client: Pick<HttpClient, 'send'>;

  constructor(client: Pick<HttpClient, 'send'>) {
    this.#client = client;
  }

  getDocumentsSettings(): Promise<readonly DocumentCategorySettings[]> {
    return this.#client.send({ area: 'personal', path: 'documents/settings', bearer: 'user' }, readDocumentsSettings);
  }

  getDocuments(): Promise<readonly UserVerifyDocument[]> {
    return this.#client.send({ area: 'personal', path: 'documents', bearer: 'user' }, readDocuments);
  }

  /** A cancelled upload may have reached the broker nevertheless: then its document is returned. */
  async uploadDocument(categoryId: number, type: DocumentTypeSettings, upload: Upload): Promise<UserVerifyDocument> {
    const body = documentForm(categoryId, type);
    try {
      return await this.#client.send(
        { area: 'personal', path: 'documents', method: 'POST', body, bearer: 'user', refusals: uploadRefusals, ...upload },
        readDocument,
      );
    } catch (error) {
      if (!(error instanceof DocumentExistsFailure)) throw error;
      const stored = (await this.getDocuments()).find((each) => each.categoryId === categoryId && each.typeId === type.id);
      if (!stored) throw error;
      return stored;
    }
  }

  /** Bound, so that it can be passed on. */
  readonly loadPicture = (fileId: string): Promise<Blob> =>
    this.#client.send({ area: 'personal', path: `document-files/${encodeURIComponent(fileId)}`, bearer: 'user', answer: 'file' }, readFile);
}
