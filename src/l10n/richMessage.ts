import { IntlMessageFormat } from 'intl-messageformat';
import type { Message } from './plainMessage';

/** A message with plurals or selects. Marks such as `<b>` belong to the control that shows the text. */
export function richMessage(text: string, tag: string): Message {
  const format = new IntlMessageFormat(text, tag, undefined, { ignoreTag: true });
  return (values) => String(format.format(values));
}
