import type { SentPayment } from './payment';

interface Interrupted {
  readonly userId: string;
  readonly sent: SentPayment;
}

let last: Interrupted | undefined;

/**
 * The payment that was not answered when its session ended. In memory only, because the storage is cleared at sign-out: it is
 * finished if the same user signs in next.
 */
export const interruptedPayment = {
  keep(interrupted: Interrupted): void {
    last = interrupted;
  },
  take(userId: string | undefined): SentPayment | undefined {
    const found = last;
    last = undefined;
    return found && found.userId === userId ? found.sent : undefined;
  },
};
