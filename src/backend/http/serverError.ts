import type { L10NMessage } from '../../core/failures';
import { isObject, type JsonObject } from '../../core/wire/json';
import { readMessage } from '../../core/wire/readMessage';

export interface ServerFieldError {
  readonly message: L10NMessage;
  readonly code: string;
  readonly parameters: Readonly<Record<string, string>>;
}

/** The broker's description of a refused call. */
export interface ServerError {
  readonly status: number | undefined;
  readonly message: L10NMessage;
  /** By field name, in the broker's order. An error without a field is stored under its own code. */
  readonly errors: ReadonlyMap<string, ServerFieldError>;
  readonly traceId: string | undefined;
  readonly version: string | undefined;
}

const members = (value: unknown): JsonObject => (isObject(value) ? value : {});
const text = (value: unknown): string | undefined => {
  if (value === undefined || value === null) return undefined;
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
};

function readFieldError(value: unknown): ServerFieldError {
  if (Array.isArray(value)) return { message: { l10NKey: '', defaultValue: value.map(text).join('\n') }, code: '', parameters: {} };
  const source = members(value);
  const parameters = Object.fromEntries(Object.entries(members(source.parameters)).map(([name, each]) => [name, text(each) ?? '']));
  const message = readMessage(source.message, source.messageLocalization);
  const args = Object.values(parameters);
  return { message: args.length > 0 ? { ...message, args } : message, code: text(source.code) ?? '', parameters };
}

/** Accepts any body: one that is no error object only lacks the details. */
export function readServerError(body: unknown): ServerError | undefined {
  if (typeof body !== 'object' || body === null || Array.isArray(body)) return undefined;
  const source = members(body);
  const status = Number(source.status ?? Number.NaN);
  const fields = Object.entries(Array.isArray(source.errors) ? {} : members(source.errors));
  const errors = new Map(fields.map(([field, error]) => [field, readFieldError(error)]));
  const message = readMessage(source.message, source.messageLocalization);
  const traceId = text(source.traceId);
  // The message of the call often repeats that of a field, and only there are its values.
  const repeated = [...errors.values()].find((each) => each.message.l10NKey === message.l10NKey);
  const args = message.l10NKey === 'api_internal_server_error' ? [traceId ?? ''] : repeated?.message.args;
  return {
    status: Number.isSafeInteger(status) ? status : undefined,
    message: args ? { ...message, args } : message,
    errors,
    traceId,
    version: text(source.version),
  };
}
