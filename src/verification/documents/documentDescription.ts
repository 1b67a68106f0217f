import type { TextsInUse } from '../../l10n/texts';
import type { DocumentTypeSettings } from './documents';

/** The broker's description of a document; undefined if it only repeats the name. */
export function documentDescription({ title, description }: DocumentTypeSettings, message: TextsInUse['message']): string | undefined {
  const text = description && message(description);
  return text && text !== message(title) ? text : undefined;
}
