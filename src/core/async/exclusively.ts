/**
 * Runs `work` while no other tab runs any under this name. Rejects if it has not started after `patience`, in milliseconds. Without
 * HTTPS there are no locks, but also no stored session to share.
 */
export async function exclusively<Result>(name: string, work: () => Promise<Result>, patience?: number): Promise<Result> {
  if (!('locks' in navigator)) return work();
  const options = patience === undefined ? {} : { signal: AbortSignal.timeout(patience) };
  return navigator.locks.request(name, options, work) as Promise<Result>;
}
