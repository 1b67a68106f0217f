import { twoDigits } from '../twoDigits';
import type { LogEntry } from './logger';

const header = 'DateTime;Level;Name;Tag;Message';

/** d/M/y H:m:s */
const lineTime = (time: Date): string =>
  `${time.getDate()}/${time.getMonth() + 1}/${time.getFullYear()} ${time.getHours()}:${twoDigits(time.getMinutes())}:${twoDigits(time.getSeconds())}`;

/** d_M_y-Hm, for the name of a log's file. */
export const logFileTime = (time: Date): string =>
  `${time.getDate()}_${time.getMonth() + 1}_${time.getFullYear()}-${time.getHours()}${twoDigits(time.getMinutes())}`;

/** Quotes stay inside their field, lines inside their row, and nothing runs as a formula. */
function field(text: string): string {
  const safe = /^[=+\-@\t\r]/.test(text) ? `'${text}` : text;
  return `"${safe.replaceAll('"', '""').replace(/\r\n|\r|\n/g, ' ⏎ ')}"`;
}

/** The diagnostic log as a file for a spreadsheet. */
export function logCsv(entries: Iterable<LogEntry>): string {
  const lines = [header];
  for (const { time, level, name, tag, message, error } of entries) {
    lines.push([lineTime(time), level, name, tag, error === undefined ? message : `${message} ⏎ ${error}`].map(field).join(';'));
  }
  return `${lines.join('\r\n')}\r\n`;
}
