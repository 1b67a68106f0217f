/** Counts calls and returns whether there were at most `max` within the current period of milliseconds. */
export function rateLimit(max: number, period: number, now: () => number = performance.now.bind(performance)): () => boolean {
  let since = now();
  let count = 0;
  return () => {
    if (now() - since > period) [since, count] = [now(), 0];
    count++;
    return count <= max;
  };
}
