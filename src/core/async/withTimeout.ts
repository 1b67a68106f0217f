/** Rejects after the timeout, even if the work ignores its abort signal. */
export async function withTimeout<Result>(
  milliseconds: number,
  work: (signal: AbortSignal) => Promise<Result>,
  failure: () => Error,
): Promise<Result> {
  const control = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const end = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(failure());
      control.abort();
    }, milliseconds);
  });
  try {
    return await Promise.race([work(control.signal), end]);
  } finally {
    clearTimeout(timer);
  }
}
