import type { L10NMessage } from '../failures';
import { isObject, optionalText } from './json';

/** Reads a text that the server sends in English and by its translation key. The English text may be in either place. */
export function readMessage(text: unknown, localization: unknown): L10NMessage {
  const { key, defaultValue, translations } = isObject(localization) ? localization : {};
  const english = text ?? defaultValue ?? (isObject(translations) ? translations.en : undefined);
  return { l10NKey: typeof key === 'string' ? key : '', defaultValue: optionalText(english, 'localization') ?? '' };
}
