import { mapErrorToFailure, SubmitCancelled } from '../failures';
import type { Logger } from '../log/logger';

interface LoggedEvent {
  readonly log: Logger;
  /** Tag and name under which support finds it. */
  readonly tag: string;
  readonly event: string;
  readonly describe?: () => string;
}

/** Runs what an event has started, and logs both the event and a failure. Rejects with a failure that has a text for the user. */
export async function loggedTask<Result>(
  { log, tag, event, describe = () => event }: LoggedEvent,
  run: () => Result | Promise<Result>,
): Promise<Result> {
  log.info(() => `on event: ${describe()}`, tag);
  try {
    return await run();
  } catch (error) {
    if (error instanceof SubmitCancelled) throw error;
    const failure = mapErrorToFailure(error);
    log.exception(String(error), failure, event);
    throw failure;
  }
}
