import { logCsv } from '../../core/log/logCsv';
import { type LogEntry, type LogLevel, type LogOutput, logLevels } from '../../core/log/logger';
import { optional, required, requiredTime } from '../../core/wire/json';
import { objectStoresOf } from './stores';
import type { Tables } from './tables';

const table = 'diagnosticLogs';
const writeDelay = 1_000;
const ofVisitor = { table: objectStoresOf('Settings').data, key: 'isLogOfVisitor' };

const isLevel = (text: string): text is LogLevel => text in logLevels;

function readEntry(value: unknown): LogEntry {
  const source = required(value, 'map');
  const level = required(source.level, 'string');
  const error = optional(source.error, 'string');
  return {
    time: source.time instanceof Date ? source.time : requiredTime(source.time),
    level: isLevel(level) ? level : 'none',
    name: required(source.name, 'string'),
    tag: required(source.tag, 'string'),
    message: required(source.message, 'string'),
    ...(error === undefined ? {} : { error }),
  };
}

/** Stores the newest log lines on the device, so that users can send them to support. */
export class DiagnosticLog implements LogOutput {
  readonly #tables: Tables;
  readonly #maxEntries: number;
  #waiting: LogEntry[] = [];
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(tables: Tables, maxEntries = 20_000) {
    this.#tables = tables;
    this.#maxEntries = maxEntries;
  }

  write(entry: LogEntry): void {
    this.#waiting.push(entry);
    this.#timer ??= setTimeout(() => void this.flush(), writeDelay);
  }

  async flush(): Promise<void> {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    const entries = this.#waiting;
    this.#waiting = [];
    // A failed write is not logged: the new log line would fail again, forever.
    if (entries.length > 0) await this.#tables.append(table, entries, this.#maxEntries).catch(() => undefined);
  }

  /** Nothing about this user may be left for the next one. */
  async clear(): Promise<void> {
    this.#waiting = [];
    await this.#tables.clear([table]);
    await this.#tables.change([{ ...ofVisitor, value: true }]);
  }

  /** Keeps what visitors have done: those who cannot sign in reload the app before they ask for help. */
  async clearLastUser(): Promise<void> {
    if (!(await this.#tables.get(ofVisitor.table, ofVisitor.key))) await this.clear();
  }

  /** From now on the log is about a user. */
  async beginUser(): Promise<void> {
    await this.#tables.change([ofVisitor]);
  }

  async export(): Promise<string> {
    await this.flush();
    return logCsv((await this.#tables.all(table)).map(readEntry));
  }
}
