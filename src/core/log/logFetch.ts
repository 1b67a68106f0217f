import type { Logger } from './logger';

/** Logs a request whose answer is kept on the device: `what` it brings, and `whose`. */
export async function logFetch<Value>(log: Logger, tag: string, [what, whose = '']: readonly string[], fetch: () => Promise<Value>) {
  log.debug(`Get ${what} from remote datasource${whose}`, tag);
  const value = await fetch();
  log.debug(`Set ${what} to local datasource${whose}`, tag);
  return value;
}
