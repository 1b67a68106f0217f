import type { Clock } from '../clock';
import { isoTime } from '../isoTime';

interface LogEntry {
  readonly time: string;
  readonly method: string;
  readonly path: string;
  readonly status: number | string;
  readonly body: unknown;
}

const secret = /token|password|oldpassword|^verificationCode$|^code$|^ticket$|^signature$/i;
const kept = 200;

/** The latest requests and hub messages, without secrets. */
export class RequestLog {
  readonly #clock: Clock;
  #entries: LogEntry[] = [];

  constructor(clock: Clock) {
    this.#clock = clock;
  }

  add({ method, path, status, body }: Omit<LogEntry, 'time' | 'body'> & { readonly body?: unknown }): void {
    const entry = { time: isoTime(this.#clock.now()), method, path: maskedPath(path), status, body: masked(body) ?? null };
    this.#entries = [entry, ...this.#entries.slice(0, kept - 1)];
  }

  /** Newest first. */
  list(): readonly LogEntry[] {
    return this.#entries;
  }
}

function maskedPath(path: string): string {
  return path
    .replace(/([?&][^=&]*(?:token|ticket|password)[^=&]*=)[^&]*/gi, '$1***')
    .replace(/^(\/(?:websdk\/checks|outside\/push\/tokens)\/)[^/?]+/, '$1***');
}

function masked(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(masked);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([key, each]) => [key, secret.test(key) ? '***' : masked(each)]));
}
