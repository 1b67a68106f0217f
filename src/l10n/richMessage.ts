import { type MessageFormatElement, parse, TYPE } from '@formatjs/icu-messageformat-parser';
import type { Message, MessageValues } from './plainMessage';

/** `count` replaces `#` inside a plural. */
type Part = (values: MessageValues, count: number) => string;

/** A message with plurals or selects. Tags such as `<b>` are left to the control that shows the text. */
export function richMessage(text: string, tag: string): Message {
  const message = joined(parse(text, { ignoreTag: true }), tag);
  return (values) => message(values, 0);
}

function joined(elements: readonly MessageFormatElement[], tag: string): Part {
  const parts = elements.map((element) => partOf(element, tag));
  return (values, count) => {
    let text = '';
    for (const part of parts) text += part(values, count);
    return text;
  };
}

function partOf(element: MessageFormatElement, tag: string): Part {
  switch (element.type) {
    case TYPE.literal:
      return () => element.value;
    case TYPE.argument:
      return (values) => String(valueIn(element.value, values));
    case TYPE.pound: {
      const format = new Intl.NumberFormat(tag);
      return (_, count) => format.format(count);
    }
    case TYPE.select: {
      const [options, other] = optionsOf(element.options, tag);
      return (values, count) => (options.get(String(valueIn(element.value, values))) ?? other)(values, count);
    }
    case TYPE.plural: {
      const [options, other] = optionsOf(element.options, tag);
      const rules = new Intl.PluralRules(tag, { type: element.pluralType ?? 'cardinal' });
      return (values) => {
        const value = Number(valueIn(element.value, values));
        const count = value - element.offset;
        return (options.get(`=${value}`) ?? options.get(rules.select(count)) ?? other)(values, count);
      };
    }
    default:
      throw new Error(`Numbers and dates come formatted: ${element.value}`);
  }
}

function optionsOf(options: Readonly<Record<string, { readonly value: MessageFormatElement[] }>>, tag: string): [Map<string, Part>, Part] {
  const parts = new Map(Object.entries(options).map(([name, { value }]) => [name, joined(value, tag)]));
  return [parts, parts.get('other') ?? (() => '')];
}

function valueIn(name: string, values: MessageValues): string | number {
  const value = values[name];
  if (value === undefined) throw new Error(`No value for ${name}`);
  return value;
}
