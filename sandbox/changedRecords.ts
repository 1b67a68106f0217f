import type { Fault, Faults } from './faults';
import { readJson } from './readJson';

type Json = Readonly<Record<string, unknown>>;

const fits = (value: unknown, { key, of }: Fault): value is Json =>
  typeof value === 'object' && value !== null && String((value as Json)[String(key)]) === of;

/**
 * Applies the faults of the kind `record` to a response or hub message: they change the fields of the records whose `key` is `of`, list
 * them several times or leave them out.
 */
export function changedRecords(sent: unknown, faults: Faults): unknown {
  const wanted = faults.list().filter(({ kind }) => kind === 'record');
  const change = (value: unknown): unknown => {
    if (Array.isArray(value)) {
      return value.flatMap((item) => {
        const copies = wanted.find((fault) => fault.copies !== undefined && fits(item, fault))?.copies ?? 1;
        return Array.from({ length: Number(copies) }, () => change(item));
      });
    }
    if (typeof value !== 'object' || value === null) return value;
    const changes = wanted.filter((fault) => fault.fields !== undefined && fits(value, fault));
    const inner = Object.fromEntries(Object.entries(value).map(([key, item]) => [key, change(item)]));
    return Object.assign(inner, ...changes.map(({ fields }) => readJson(String(fields))));
  };
  // Numbers and dates are only final in the text.
  return wanted.length > 0 ? change(JSON.parse(JSON.stringify(sent))) : sent;
}
