/** Milliseconds without a network response. */
const quiet = 1000;

/** Resolves when the page has finished loading, so that prefetching does not slow it down. */
export function whenIdle(): Promise<void> {
  return new Promise((resolve) => {
    const end = (): void => {
      observer.disconnect();
      resolve();
    };
    let timer = setTimeout(end, quiet);
    const observer = new PerformanceObserver(() => {
      clearTimeout(timer);
      timer = setTimeout(end, quiet);
    });
    observer.observe({ type: 'resource' });
  });
}
