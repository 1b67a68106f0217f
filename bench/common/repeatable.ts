/** Numbers from 0 to 1 that are the same with every run. */
export function repeatable(): () => number {
  let seed = 7;
  return () => {
    seed = (seed * 16807) % 2147483647;
    return seed / 2147483647;
  };
}
