import { IntlMessageFormat } from 'intl-messageformat';
import type { Message } from './plainMessage';

/** A message with plurals or selects. Marks such as `<b>` belong to the control that shows the text. */
export function richMessage(text: string, tag: string): Message {
  const rules = new Map<string | undefined, Intl.PluralRules>();
  const format = new IntlMessageFormat(text, tag, undefined, {
    ignoreTag: true,
    formatters: {
      getNumberFormat: (locales, { trailingZeroDisplay: _, ...options } = {}) => new Intl.NumberFormat(locales, options),
      getDateTimeFormat: (...options) => new Intl.DateTimeFormat(...options),
      // The formatter's own memory of these costs more than all the rest of a message.
      getPluralRules(locales, options) {
        const kept = rules.get(options?.type) ?? new Intl.PluralRules(locales, options);
        rules.set(options?.type, kept);
        return kept;
      },
    },
  });
  return (values) => String(format.format(values));
}
