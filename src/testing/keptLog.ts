import { Logger } from '../core/logger';

/** A log that can be searched for what must not stand in it. */
export function keptLog(): { readonly log: Logger; readonly lines: string[] } {
  const lines: string[] = [];
  const write = ({ message, error }: { readonly message: string; readonly error?: unknown }): void =>
    void lines.push(`${message} ${error}`);
  return { log: new Logger('common', 'debug', [{ write }]), lines };
}
