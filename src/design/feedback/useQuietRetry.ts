import { useState } from 'react';

interface QuietRetry {
  /** The failure that stays on screen while the app retries by itself. */
  readonly known: unknown;
  /** For `useRecovery` and `ErrorView`. */
  readonly recover: () => Promise<void>;
}

/** Retries without a press, and without replacing the failure by a placeholder each time. */
export function useQuietRetry(failure: unknown, retry: (() => unknown) | undefined): QuietRetry {
  const [known, setKnown] = useState<unknown>();
  const recover = async (): Promise<void> => {
    setKnown(failure);
    try {
      await retry?.();
    } finally {
      // When the result has been rendered.
      setTimeout(() => setKnown(undefined));
    }
  };
  return { known, recover };
}
