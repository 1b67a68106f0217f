import type { TextsInUse } from '../../l10n/texts';
import type { DocumentTypeSettings } from './documents';

/** What the broker says of a document; nothing where that is only its name once more. */
export function documentDescription({ title, description }: DocumentTypeSettings, message: TextsInUse['message']): string | undefined {
  const text = description && message(description);
  return text && text !== message(title) ? text : undefined;
}
