import { Failure } from '../http/failure';
import { Fields } from '../http/fields';
import { readJson } from '../readJson';

type Kind = 'text' | 'number';

const path = { method: 'text?', path: 'text' } as const;

/** Allowed keys for each kind of fault; "?" = optional. */
const kinds: Readonly<Record<string, Readonly<Record<string, Kind | `${Kind}?`>>>> = {
  'http-status': { ...path, status: 'number', field: 'text?', code: 'text?' },
  'http-delay': { ...path, ms: 'number' },
  'http-hang': path,
  'http-cut': path,
  'http-lost-reply': path,
  'http-body': { ...path, body: 'text' },
  'http-gateway': { ...path, status: 'number', ms: 'number?', body: 'text?' },
  'hub-connect': { hub: 'text?', status: 'number' },
  'hub-hang': { hub: 'text?' },
  'hub-login': { accountId: 'text?', status: 'number' },
  'hub-status': { target: 'text', status: 'number', accountId: 'text?' },
  'hub-refuse': { target: 'text', accountId: 'text?' },
  'hub-delay': { target: 'text?', ms: 'number' },
  'hub-lost-reply': { target: 'text' },
  'hub-error': { target: 'text' },
  'hub-silent': { accountId: 'text?' },
  'hub-hold': { seconds: 'number' },
  'orders-missing': { seconds: 'number' },
  'order-late': { ms: 'number' },
  'quotes-stop': { name: 'text' },
  record: { key: 'text', of: 'text', fields: 'text?', copies: 'number?' },
};

/** Longest delay of a timer; longer ones fire at once. */
const longestWait = 2 ** 31 - 1;

function isObjectText(text: string): boolean {
  try {
    const value = readJson(text);
    return typeof value === 'object' && value !== null && !Array.isArray(value);
  } catch {
    return false;
  }
}

const common = { kind: 'text', times: 'number?', seconds: 'number?', clientId: 'text?' } as const;

/** Validates a requested fault. Unknown keys are rejected, so that a typo does not go unnoticed. */
export function readFault(body: unknown): { kind: string; seconds?: number; [key: string]: unknown } {
  const fields = new Fields(body);
  const kind = fields.text('kind');
  const keys = Object.hasOwn(kinds, kind) ? kinds[kind] : undefined;
  if (!keys) throw Failure.field('kind', 'invalid_value');
  const form: Readonly<Record<string, string>> = { ...common, ...keys };
  for (const key of Object.keys(body as object)) if (!Object.hasOwn(form, key)) throw Failure.field(key, 'invalid_value');
  const read = Object.entries(form).flatMap(([key, type]) => {
    if (type.endsWith('?') && !fields.has(key)) return [];
    if (type.startsWith('text')) return [[key, fields.text(key)]];
    const number = fields.decimal(key).toNumber();
    if (number < 0) throw Failure.field(key, 'invalid_value');
    return [[key, number]];
  });
  const fault = { kind, ...Object.fromEntries(read) };
  const isHttpStatus = (status: unknown): boolean => Number.isInteger(status) && Number(status) >= 200 && Number(status) <= 599;
  if (['http-status', 'http-gateway', 'hub-connect'].includes(kind) && !isHttpStatus(fault.status))
    throw Failure.field('status', 'invalid_value');
  if (Number(fault.ms ?? 0) > longestWait) throw Failure.field('ms', 'invalid_value');
  if (fault.fields !== undefined && !isObjectText(String(fault.fields))) throw Failure.field('fields', 'invalid_value');
  return fault;
}
