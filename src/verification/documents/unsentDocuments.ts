import { ServiceKey } from '../../core/container';
import type { UserVerificationFlow } from '../model/moneyRules';
import type { VerificationDocFillStep } from './documentFields';
import type { DocumentKey, DocumentTypeSettings } from './documents';

/** A document that was not uploaded when the user left the page. */
export interface UnsentDocument extends DocumentKey, Pick<DocumentTypeSettings, 'pictures' | 'fieldValues'> {
  readonly fillStep: VerificationDocFillStep;
  /** Id of an upload whose result is unknown. */
  readonly requestId: string | undefined;
}

/** Kept in memory until sign-out: pictures of documents must never be stored on the device. */
export const UnsentDocumentsKey = new ServiceKey<Map<UserVerificationFlow, UnsentDocument>>('UnsentDocuments');
