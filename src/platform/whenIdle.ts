/** Milliseconds without an answer from the network. */
const quiet = 1000;

/** Resolves when the page has stopped loading things: what is fetched for later must not stand in the way of what is wanted now. */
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
