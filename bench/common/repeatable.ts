/** Pseudo-random numbers from 0 to 1, the same in every run. */
export function repeatable(): () => number {
  let seed = 7;
  return () => {
    seed = (seed * 16807) % 2147483647;
    return seed / 2147483647;
  };
}
