import { AppException } from '../../core/failures';
import { documentFields } from './documentFields';
import type { DocumentTypeSettings } from './documents';

/** The request body for one document, with its pictures and data. */
export function documentForm(categoryId: number, { id, pictures, fieldValues }: DocumentTypeSettings): FormData {
  const form = new FormData();
  form.append('DocumentCategoryId', String(categoryId));
  form.append('DocumentTypeId', String(id));
  for (const slot of pictures) {
    if (!slot?.picture) throw new AppException({ logged: 'A picture of the document is missing' });
    form.append('Files', new File([slot.picture], slot.name, { type: 'application/octet-stream' }));
  }
  for (const step of ['fields', 'extraFields'] as const) {
    for (const { key, kind } of documentFields(categoryId, id, step)) {
      const value = fieldValues[key]?.trim();
      // Valid until the end of its last day.
      if (value) form.append(key, kind === 'date' ? `${value}T23:59:59` : value);
    }
  }
  return form;
}
