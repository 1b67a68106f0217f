import type { L10NMessage } from '../failures';
import { isObject, optionalText } from './json';

/** A text that the server names twice: in English, and by the key of its translations. The English may stand in either place. */
export function readMessage(text: unknown, localization: unknown): L10NMessage {
  const { key, defaultValue, translations } = isObject(localization) ? localization : {};
  const english = text ?? defaultValue ?? (isObject(translations) ? translations.en : undefined);
  return { l10NKey: typeof key === 'string' ? key : '', defaultValue: optionalText(english, 'localization') ?? '' };
}
