import { type LogEntry, Logger } from '../core/log/logger';

/** A log that can be searched, for what must stand in it and what must not. */
export function keptLog() {
  const entries: LogEntry[] = [];
  const output = { write: (entry: LogEntry): void => void entries.push(entry) };
  return { entries, output, log: new Logger('common', 'trace', [output]) };
}
