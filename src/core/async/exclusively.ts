/**
 * Runs `work` while no other tab runs any under this name. Rejects if it has not started after `timeout`, in milliseconds. Without
 * HTTPS there are no locks, but also no stored session to share.
 */
export async function exclusively<Result>(name: string, work: () => Promise<Result>, timeout?: number): Promise<Result> {
  if (!('locks' in navigator)) return work();
  const options = timeout === undefined ? {} : { signal: AbortSignal.timeout(timeout) };
  return navigator.locks.request(name, options, work) as Promise<Result>;
}

type Exclusively = <Result>(work: () => Promise<Result>, timeout: number) => Promise<Result>;

/** Runs `work` exclusively, or after `timeout` in any case: a tab that sleeps keeps its lock. */
export async function preferExclusive<Result>(inTurn: Exclusively, work: () => Promise<Result>, timeout: number): Promise<Result> {
  let isStarted = false;
  const start = (): Promise<Result> => {
    isStarted = true;
    return work();
  };
  return inTurn(start, timeout).catch((error: unknown) => {
    if (isStarted) throw error;
    return work();
  });
}
