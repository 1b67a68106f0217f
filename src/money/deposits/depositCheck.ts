import { withTimeout } from '../../core/async/withTimeout';
import { AppException, noAnswer } from '../../core/failures';
import type { DepositStatusLink, DepositStatusMessage } from './depositStatusLink';

interface Parts {
  readonly link: Pick<DepositStatusLink, 'created' | 'completed' | 'dispose'>;
  /** Shows the check. Resolves with whether the user completed it. */
  readonly check: () => Promise<boolean>;
  /** Tells the user when the broker takes long. */
  readonly wait: (message: () => Promise<DepositStatusMessage>) => Promise<DepositStatusMessage>;
}

const checkTimeout = 90_000;
const soon = (message: Promise<DepositStatusMessage>): Promise<DepositStatusMessage> =>
  withTimeout(
    checkTimeout,
    () => message,
    () => new AppException({ message: noAnswer, cause: new Error('The outcome of the check is late') }),
  );

/** Runs the check before a deposit. Only the broker's result counts. Undefined if the user cancels. */
export async function depositCheck({ link, check, wait }: Parts): Promise<DepositStatusMessage | undefined> {
  try {
    const first = await wait(() => soon(link.created));
    if (first.status !== 'created') return first;
    // The service's page does not always say that the user has finished, for example not if they did it on another device.
    let isKnown = false;
    void link.completed.then(() => {
      isKnown = true;
    });
    return (await check()) || isKnown ? await wait(() => soon(link.completed)) : undefined;
  } finally {
    link.dispose();
  }
}
