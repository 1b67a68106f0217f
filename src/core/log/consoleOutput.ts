import { type LogEntry, type LogOutput, logLevels } from './logger';

export class ConsoleOutput implements LogOutput {
  write(entry: LogEntry): void {
    const { label } = logLevels[entry.level];
    const line = `[${label}] [${entry.name}]${entry.tag ? ` [${entry.tag}]` : ''} ${entry.message}`;
    if (entry.error === undefined) console.debug(line);
    else console.warn(line, entry.error);
  }
}
