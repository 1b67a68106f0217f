import { AppException } from '../failures';
import { isDecimal } from '../isDecimal';
import type { Logger } from '../log/logger';

export type JsonObject = Readonly<Record<string, unknown>>;

export const isObject = (value: unknown): value is JsonObject => typeof value === 'object' && value !== null && !Array.isArray(value);

interface JsonTypes {
  string: string;
  number: number;
  int: number;
  bool: boolean;
  map: JsonObject;
  list: readonly unknown[];
}

const tests: { readonly [Type in keyof JsonTypes]: (value: unknown) => boolean } = {
  string: (value) => typeof value === 'string',
  number: (value) => typeof value === 'number' && Number.isFinite(value),
  int: (value) => Number.isSafeInteger(value),
  bool: (value) => typeof value === 'boolean',
  map: isObject,
  list: Array.isArray,
};

/** A required value of a response is missing or has the wrong type. */
export class RequiredCastException extends AppException {
  override readonly name = 'RequiredCastException';
  constructor(text: string) {
    super({ logged: text });
  }
}

let coreLog: Logger | undefined;
const logged = new Set<string>();

/** Destination for the warnings of optional readers. */
export function logCastsTo(log: Logger | undefined): void {
  coreLog = log;
  logged.clear();
}

/** Some lists arrive twice a second. */
function logOnce(message: string, error: unknown): void {
  const text = `${message}: ${error}`;
  if (!logged.has(text)) coreLog?.exception(message, error, 'Json');
  logged.add(text);
}

/** Logs a value that an optional reader leaves out. */
export function warn(text: string): undefined {
  logOnce('Cast as exception', text);
  return undefined;
}

export const kindOf = (value: unknown): string => (value === null ? 'null' : Array.isArray(value) ? 'list' : typeof value);

/** The error names the type of a wrong value, not the value: responses contain personal data. */
export function required<Type extends keyof JsonTypes>(value: unknown, type: Type, method = 'asrT'): JsonTypes[Type] {
  if (tests[type](value)) return value as JsonTypes[Type];
  const isMissing = value === undefined || value === null;
  const [start, what] = isMissing ? ['as', 'null value'] : ['Cast exception as', kindOf(value)];
  throw new RequiredCastException(`${start} required for method = ${method} - and type = ${type} not applyed for ${what}`);
}

/** Undefined if missing; also undefined, with a warning, if it has the wrong type. */
export function optional<Type extends keyof JsonTypes>(value: unknown, type: Type, method = 'asT'): JsonTypes[Type] | undefined {
  if (value === undefined || value === null) return undefined;
  if (tests[type](value)) return value as JsonTypes[Type];
  return warn(`as for method = ${method} - and type = ${type} not applyed for ${kindOf(value)}`);
}

export function requiredMap<Value>(value: unknown, read: (value: unknown, key: string) => Value, method = 'asrMap'): Record<string, Value> {
  const map = required(value, 'map', method);
  return Object.fromEntries(Object.keys(map).map((key) => [key, read(map[key], key)]));
}

export function requiredList<Item>(value: unknown, read: (item: unknown) => Item, method = 'asrList'): readonly Item[] {
  return required(value, 'list', method).map((item) => read(item));
}

/** A list of the broker without the records that cannot be read. */
export interface PartialList<Item> extends ReadonlyArray<Item> {
  /** Only if records are missing: why. Where users rely on the list, the page says that it is not complete. */
  readonly failures?: readonly unknown[];
}

const idOf = (item: unknown): unknown => (isObject(item) ? (item.id ?? item) : item);

/** Leaves out and logs unreadable records, so that one of them does not hide the others. Equal ids count once. */
export function partialList<Item>(
  value: unknown,
  read: (record: unknown) => Item,
  method = 'asrList',
  keyOf: (item: Item) => unknown = idOf,
): PartialList<Item> {
  const failures: unknown[] = [];
  const items = new Map<unknown, Item>();
  for (const record of required(value, 'list', method)) {
    if (record === null) continue;
    try {
      const item = read(record);
      items.set(keyOf(item), item);
    } catch (error) {
      failures.push(error);
      logOnce(`A record of ${method} is left out`, error);
    }
  }
  return Object.assign([...items.values()], failures.length > 0 && { failures });
}

/** The same, but fails if no record is readable: then the response has another format. */
export function readableList<Item>(value: unknown, read: (record: unknown) => Item, method = 'asrList'): PartialList<Item> {
  const list = partialList(value, read, method);
  if (list.length === 0 && list.failures) throw list.failures[0];
  return list;
}

export function optionalList<Item>(value: unknown, read: (item: unknown) => Item, method = 'asList'): readonly Item[] | undefined {
  return optional(value, 'list', method)?.map((item) => read(item));
}

/** Accepts numbers and booleans too. */
export function optionalText(value: unknown, method = 'asText'): string | undefined {
  return typeof value === 'number' || typeof value === 'boolean' ? String(value) : optional(value, 'string', method);
}

/** Accepts the strings `true` and `false` too. */
export function optionalBool(value: unknown, method = 'asBool'): boolean | undefined {
  return value === 'true' ? true : value === 'false' ? false : optional(value, 'bool', method);
}

/** The member with this index. An unknown index gives the first member and a warning. */
export function enumOrFirst<Member>(value: unknown, members: readonly [Member, ...Member[]], method = 'asEnum'): Member {
  const index = typeof value === 'string' && /^\d+$/.test(value) ? Number(value) : value;
  const member = typeof index === 'number' ? members[index] : undefined;
  if (member !== undefined) return member;
  warn(`The value(${typeof index === 'number' ? index : kindOf(value)}) cannot be converted to Enum (method ${method})`);
  return members[0];
}

export function requiredEnum<Member>(value: unknown, members: readonly Member[], method = 'asrEnum'): Member {
  const member = members[required(value, 'int', method)];
  if (member !== undefined) return member;
  throw new RequiredCastException(
    `The value(${value}) cannot be converted to Enum (method ${method}),\nthe cause can be a new value from a server.`,
  );
}

/** A time without a zone is read as UTC. */
export function optionalTime(value: unknown, method = 'asTime'): Date | undefined {
  const text = optional(value, 'string', method);
  if (!text) return undefined;
  const time = new Date(/(Z|[+-]\d\d:?\d\d)$/i.test(text) || !text.includes('T') ? text : `${text}Z`);
  return Number.isNaN(time.getTime()) ? warn(`as for method = ${method} - and type = time not applyed for text`) : time;
}

export function requiredTime(value: unknown, method = 'asrTime'): Date {
  const time = optionalTime(value, method);
  if (time) return time;
  throw new RequiredCastException(`as required for method = ${method} - and type = time not applyed for ${kindOf(value)}`);
}

/** Content of a JSON text; undefined if it is unreadable. Any other value stays as it is. */
export function jsonDecode(text: unknown): unknown {
  try {
    return typeof text === 'string' ? JSON.parse(text) : text;
  } catch {
    return undefined;
  }
}

/** JSON in which decimals are numbers. */
export function jsonEncode(value: unknown): string {
  return JSON.stringify(value, function (this: Record<string, unknown>, key: string, item: unknown) {
    const original = this[key];
    return isDecimal(original) ? original.toNumber() : item;
  });
}
