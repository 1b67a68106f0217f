import { twoDigits } from '../twoDigits';
import type { LogEntry } from './logger';

const header = 'DateTime;Level;Name;Tag;Message';

/** Format d/M/y H:m:s. */
const lineTime = (time: Date): string =>
  `${time.getDate()}/${time.getMonth() + 1}/${time.getFullYear()} ${time.getHours()}:${twoDigits(time.getMinutes())}:${twoDigits(time.getSeconds())}`;

/** Format d_M_y-Hm, for file names. */
export const logFileTime = (time: Date): string =>
  `${time.getDate()}_${time.getMonth() + 1}_${time.getFullYear()}-${time.getHours()}${twoDigits(time.getMinutes())}`;

/** Escapes quotes and line breaks, and prevents spreadsheets from running a text as a formula. */
function field(text: string): string {
  const safe = /^[=+\-@\t\r]/.test(text) ? `'${text}` : text;
  return `"${safe.replaceAll('"', '""').replace(/\r\n|\r|\n/g, ' ⏎ ')}"`;
}

/** The diagnostic log as CSV. */
export function logCsv(entries: Iterable<LogEntry>): string {
  const lines = [header];
  for (const { time, level, name, tag, message, error } of entries) {
    lines.push([lineTime(time), level, name, tag, error === undefined ? message : `${message} ⏎ ${error}`].map(field).join(';'));
  }
  return `${lines.join('\r\n')}\r\n`;
}
