import { useRef, useState } from 'react';

interface Submission {
  /** While submitting, and after a successful submit until the form is gone. */
  readonly isBusy: boolean;
  readonly isClosed: () => boolean;
  /** Never rejects: resolves with the error of a failed submit, after which the form is open again. */
  readonly run: (send: () => unknown) => Promise<{ readonly error: unknown } | undefined>;
}

/**
 * Closes a form for good once a submit has succeeded, unless it is reusable: the page that replaces the form may load
 * slowly, and a second tap would pay twice.
 */
export function useSubmitOnce(isReusable: boolean): Submission {
  const [isBusy, setBusy] = useState(false);
  const isClosed = useRef(false);

  const reopen = (): void => {
    isClosed.current = false;
    setBusy(false);
  };
  const run: Submission['run'] = async (send) => {
    isClosed.current = true;
    setBusy(true);
    try {
      await send();
      if (isReusable) reopen();
      return undefined;
    } catch (error) {
      reopen();
      return { error };
    }
  };
  return { isBusy, isClosed: () => isClosed.current, run };
}
