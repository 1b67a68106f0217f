import { AppException, unwrapped } from '../failures';
import type { LogCategory } from './logCategories';
import { maskText, maskValue } from './masking';

/** Labels of the levels as they stand in log lines, and how grave each is: failures always pass. */
export const logLevels = {
  none: { label: '', severity: 5 },
  trace: { label: 'TRACE', severity: 1 },
  debug: { label: 'DEBUG', severity: 2 },
  extended: { label: 'INFO', severity: 3 },
  warning: { label: 'WARNING', severity: 4 },
  exception: { label: 'EXCEPTION', severity: 6 },
  critical: { label: 'CRITICAL', severity: 7 },
} as const;

export type LogLevel = keyof typeof logLevels;

export interface LogEntry {
  readonly time: Date;
  readonly level: LogLevel;
  /** Name of the logger. */
  readonly name: string;
  readonly tag: string;
  readonly message: string;
  /** Text of the failure with its stack, when the entry reports one. */
  readonly error?: string;
}

export interface LogOutput {
  write(entry: LogEntry, error: unknown): void;
}

/** A message, or what makes it: then a line that is not written costs nothing. */
type Message = string | (() => string);

export class Logger {
  readonly category: LogCategory;
  readonly #least: number;
  readonly #outputs: readonly LogOutput[];

  constructor(category: LogCategory, least: LogLevel, outputs: readonly LogOutput[]) {
    this.category = category;
    this.#least = logLevels[least].severity;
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

  /** The text form of a record for a log line, without secrets. */
  mask(value: unknown): string {
    return maskValue(value);
  }

  #write(level: LogLevel, message: Message, tag: string, error?: unknown): void {
    if (logLevels[level].severity < this.#least) return;
    // Logging never fails what it reports on.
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
      // Nothing is left to tell it to.
    }
  }
}

function errorText(reported: unknown): string {
  const error = unwrapped(reported);
  // The number that the user sees and sends.
  const id = reported instanceof AppException ? `Error ID: ${reported.id}\n` : '';
  if (!(error instanceof Error)) return id + maskValue(error);
  const cause = error.cause instanceof Error ? `\ncaused by ${error.cause.name}: ${error.cause.message}` : '';
  return `${id}${error.name}: ${error.message}${cause}${error.stack ? `\n${error.stack}` : ''}`;
}
