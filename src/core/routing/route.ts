import { AppException } from '../failures';
import { twoDigits } from '../twoDigits';

/** An address with a missing or unreadable parameter. */
export class RouteFailure extends AppException {
  override readonly name = 'RouteFailure';
  constructor(text: string) {
    super({ message: { l10NKey: '', defaultValue: text } });
  }
}

export interface Codec<Value> {
  read(text: string): Value;
  write(value: Value): string;
}

export const text: Codec<string> = { read: (value) => value, write: (value) => value };

export const integer: Codec<number> = {
  read: (value) => {
    if (/^-?\d{1,15}$/.test(value)) return Number(value);
    throw new RouteFailure(`"${value}" is not a number`);
  },
  write: String,
};

export const boolean: Codec<boolean> = {
  read: (value) => {
    if (value === 'true' || value === 'false') return value === 'true';
    throw new RouteFailure(`Cannot convert "${value}" into a bool.`);
  },
  write: String,
};

/** As `2024-03`, in local time. */
export const month: Codec<Date> = {
  read: (value) => {
    const [, year, number] = /^(\d{4})-(0[1-9]|1[0-2])$/.exec(value) ?? [];
    if (year && number) return new Date(Number(year), Number(number) - 1);
    throw new RouteFailure(`"${value}" is no month`);
  },
  write: (value) => `${String(value.getFullYear()).padStart(4, '0')}-${twoDigits(value.getMonth() + 1)}`,
};

export const oneOf = <const Member extends string>(...members: readonly Member[]): Codec<Member> => ({
  read: (value) => {
    const member = members.find((each) => each === value);
    if (member !== undefined) return member;
    throw new RouteFailure(`"${value}" is unknown here`);
  },
  write: (value) => value,
});

interface PathParam<Value> {
  readonly kind: 'path';
  readonly codec: Codec<Value>;
}

interface OptionalParam<Value> {
  readonly kind: 'optional';
  readonly key: string;
  readonly codec: Codec<Value>;
}

interface DefaultParam<Value> {
  readonly kind: 'default';
  readonly key: string;
  readonly codec: Codec<Value>;
  readonly fallback: Value;
  /** Written even if it equals the default. */
  readonly always: boolean;
}

type Param = PathParam<unknown> | OptionalParam<unknown> | DefaultParam<unknown>;
type Params = Readonly<Record<string, Param>>;

export const inPath = <Value>(codec: Codec<Value>): PathParam<Value> => ({ kind: 'path', codec });
export const inQuery = <Value>(key: string, codec: Codec<Value>): OptionalParam<Value> => ({ kind: 'optional', key, codec });
export const withDefault = <Value>(key: string, codec: Codec<Value>, fallback: NoInfer<Value>, always = false): DefaultParam<Value> => ({
  kind: 'default',
  key,
  codec,
  fallback,
  always,
});

type Read<Of extends Params> = {
  readonly [Key in keyof Of]: Of[Key] extends PathParam<infer Value>
    ? Value
    : Of[Key] extends DefaultParam<infer Value>
      ? Value
      : Of[Key] extends OptionalParam<infer Value>
        ? Value | undefined
        : never;
};

type Write<Of extends Params> = {
  readonly [Key in keyof Of as Of[Key] extends PathParam<infer _> ? Key : never]: Of[Key] extends PathParam<infer Value> ? Value : never;
} & {
  readonly [Key in keyof Of as Of[Key] extends PathParam<infer _> ? never : Key]?: Of[Key] extends
    | OptionalParam<infer Value>
    | DefaultParam<infer Value>
    ? Value | undefined
    : never;
};

/** The address of a page: its template, and how its parameters are read and written. */
interface Route<Of extends Params = Params> {
  readonly template: string;
  read(path: Readonly<Record<string, string>>, query: URLSearchParams): Read<Of>;
  location(...params: Record<string, never> extends Write<Of> ? [params?: Write<Of>] : [params: Write<Of>]): string;
}

/** What a page gets: the parameters in its address, and the object that the previous page passed in memory. */
export interface PageProps<Of extends Pick<Route, 'read'>> {
  readonly params: ReturnType<Of['read']>;
  readonly extra?: unknown;
}

export function route<const Of extends Params = Record<never, never>>(template: string, params: Of = {} as Of): Route<Of> {
  const entries = Object.entries(params);
  return {
    template,

    read(path, query) {
      const read = ([name, param]: [string, Param]): unknown => {
        if (param.kind === 'path') {
          const value = path[name];
          if (value === undefined || value === '') throw new RouteFailure(`"${name}" is missing`);
          return param.codec.read(value);
        }
        const value = query.get(param.key);
        if (value === null) return param.kind === 'default' ? param.fallback : undefined;
        return param.codec.read(value);
      };
      return Object.fromEntries(entries.map((entry) => [entry[0], read(entry)])) as Read<Of>;
    },

    location(...[given]) {
      const values = (given ?? {}) as Readonly<Record<string, unknown>>;
      const query = new URLSearchParams();
      let path = template;
      for (const [name, param] of entries) {
        const value = values[name];
        if (param.kind === 'path') path = path.replace(`:${name}`, encodeURIComponent(param.codec.write(value)));
        else if (param.kind === 'default') {
          const written = value === undefined ? param.fallback : value;
          if (param.always || written !== param.fallback) query.set(param.key, param.codec.write(written));
        } else if (value !== undefined) query.set(param.key, param.codec.write(value));
      }
      const search = query.toString();
      return search ? `${path}?${search}` : path;
    },
  };
}
