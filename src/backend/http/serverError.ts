import type { L10NMessage } from '../../core/failures';

export interface ServerFieldError {
  readonly message: L10NMessage;
  readonly code: string;
  readonly parameters: Readonly<Record<string, string>>;
}

/** What the broker says about a refused call. */
export interface ServerError {
  readonly status: number | undefined;
  readonly message: L10NMessage;
  /** By field name, in the broker's order; an error of no field stands under its own code. */
  readonly errors: ReadonlyMap<string, ServerFieldError>;
  readonly traceId: string | undefined;
  readonly version: string | undefined;
}

type Members = Readonly<Record<string, unknown>>;

const members = (value: unknown): Members => (typeof value === 'object' && value !== null ? (value as Members) : {});
const text = (value: unknown): string | undefined => {
  if (value === undefined || value === null) return undefined;
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
};

function readMessage(source: Members, args: readonly string[] = []): L10NMessage {
  return {
    l10NKey: text(members(source.messageLocalization).key) ?? '',
    defaultValue: text(source.message) ?? '',
    ...(args.length > 0 ? { args } : {}),
  };
}

function readFieldError(value: unknown): ServerFieldError {
  if (Array.isArray(value)) return { message: { l10NKey: '', defaultValue: value.map(text).join('\n') }, code: '', parameters: {} };
  const source = members(value);
  const parameters = Object.fromEntries(Object.entries(members(source.parameters)).map(([name, each]) => [name, text(each) ?? '']));
  return { message: readMessage(source, Object.values(parameters)), code: text(source.code) ?? '', parameters };
}

/** Takes whatever came: a body that is no error object only costs the details. */
export function readServerError(body: unknown): ServerError | undefined {
  if (typeof body !== 'object' || body === null || Array.isArray(body)) return undefined;
  const source = members(body);
  const status = Number(source.status ?? Number.NaN);
  const errors = Array.isArray(source.errors) ? {} : members(source.errors);
  return {
    status: Number.isSafeInteger(status) ? status : undefined,
    message: readMessage(source),
    errors: new Map(Object.entries(errors).map(([field, error]) => [field, readFieldError(error)])),
    traceId: text(source.traceId),
    version: text(source.version),
  };
}
