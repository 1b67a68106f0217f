import { type LogEntry, Logger } from '../core/log/logger';

/** A log that tests can search. */
export function keptLog() {
  const entries: LogEntry[] = [];
  const output = { write: (entry: LogEntry): void => void entries.push(entry) };
  return { entries, output, log: new Logger('common', 'extended', [output]) };
}
