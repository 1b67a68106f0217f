import { AppException, unwrapped } from '../failures';
import type { LogCategory } from './logCategories';
import { maskText, maskValue } from './masking';

/** Labels as they appear in log lines, and ranks: `extended` includes everything, `none` silences a logger. */
export const logLevels = {
  none: { label: '', rank: Number.POSITIVE_INFINITY },
  extended: { label: 'INFO', rank: 1 },
  debug: { label: 'DEBUG', rank: 2 },
  warning: { label: 'WARNING', rank: 3 },
  trace: { label: 'TRACE', rank: 4 },
  exception: { label: 'EXCEPTION', rank: 5 },
  critical: { label: 'CRITICAL', rank: 6 },
} as const;

export type LogLevel = keyof typeof logLevels;

export interface LogEntry {
  readonly time: Date;
  readonly level: LogLevel;
  readonly name: string;
  readonly tag: string;
  readonly message: string;
  /** Stack of the reported error. */
  readonly error?: string;
}

export interface LogOutput {
  write(entry: LogEntry, error: unknown): void;
}

/** A function is only called if the line is written. */
type Message = string | (() => string);

export class Logger {
  readonly category: LogCategory;
  readonly #minLevel: number;
  readonly #outputs: readonly LogOutput[];

  constructor(category: LogCategory, minLevel: LogLevel, outputs: readonly LogOutput[]) {
    this.category = category;
    this.#minLevel = logLevels[minLevel].rank;
    this.#outputs = outputs;
  }

  debug(message: Message, tag = ''): void {
    this.#write('debug', message, tag);
  }

  info(message: Message, tag = ''): void {
    this.#write('extended', message, tag);
  }

  warning(message: Message, tag = ''): void {
    this.#write('warning', message, tag);
  }

  exception(message: Message, error: unknown, tag = ''): void {
    this.#write('exception', message, tag, error);
  }

  critical(message: Message, error: unknown, tag = ''): void {
    this.#write('critical', message, tag, error);
  }

  /** Text of a record without secrets. */
  mask(value: unknown): string {
    return maskValue(value);
  }

  #write(level: LogLevel, message: Message, tag: string, error?: unknown): void {
    if (logLevels[level].rank < this.#minLevel) return;
    // A failure to log must not break what is being logged.
    try {
      const entry: LogEntry = {
        time: new Date(),
        level,
        name: this.category,
        tag,
        message: maskText(typeof message === 'string' ? message : message()),
        ...(error === undefined ? {} : { error: maskText(errorText(error)) }),
      };
      for (const output of this.#outputs) output.write(entry, error);
    } catch {
      // There is nowhere left to report it.
    }
  }
}

function errorText(reported: unknown): string {
  const error = unwrapped(reported);
  // The id that the user sees and sends to support.
  const id = reported instanceof AppException ? `Error ID: ${reported.id}\n` : '';
  if (!(error instanceof Error)) return id + maskValue(error);
  const cause = error.cause instanceof Error ? `\ncaused by ${error.cause.name}: ${error.cause.message}` : '';
  return `${id}${error.name}: ${error.message}${cause}${error.stack ? `\n${error.stack}` : ''}`;
}
