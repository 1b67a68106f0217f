/** Runs `work` while no other tab runs any under this name. Without HTTPS there are no locks, but also no stored session to share. */
export async function exclusively<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  if (!('locks' in navigator)) return work();
  return navigator.locks.request(name, work) as Promise<Result>;
}
