/** Concurrent callers share one run and its result, those with different keys excepted. */
export function dedupe<Args extends readonly unknown[], Result>(
  run: (...args: Args) => Promise<Result>,
  keyOf: (...args: Args) => unknown = () => undefined,
): (...args: Args) => Promise<Result> {
  const underWay = new Map<unknown, Promise<Result>>();
  return (...args) => {
    const key = keyOf(...args);
    let result = underWay.get(key);
    if (!result) {
      result = run(...args).finally(() => underWay.delete(key));
      underWay.set(key, result);
    }
    return result;
  };
}
