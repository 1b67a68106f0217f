import { withTimeout } from '../../core/async/withTimeout';
import { AppException } from '../../core/failures';
import type { DepositStatusLink, DepositStatusMessage } from './depositStatusLink';

interface Parts {
  readonly link: Pick<DepositStatusLink, 'created' | 'completed' | 'dispose'>;
  /** Shows the check. Resolves with whether the user completed it. */
  readonly check: () => Promise<boolean>;
}

const checkTimeout = 90_000;
const soon = (message: Promise<DepositStatusMessage>): Promise<DepositStatusMessage> =>
  withTimeout(
    checkTimeout,
    () => message,
    () => new AppException({ cause: new Error('The outcome of the check is late') }),
  );

/** Runs the check before a deposit. Only the broker's result counts. Undefined if the user cancels. */
export async function depositCheck({ link, check }: Parts): Promise<DepositStatusMessage | undefined> {
  try {
    const first = await soon(link.created);
    if (first.status !== 'created') return first;
    return (await check()) ? await soon(link.completed) : undefined;
  } finally {
    link.dispose();
  }
}
