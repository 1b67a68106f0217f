const start = 500;
const fast = 100;
const steps = 5;
const fastAfter = 3000;

/** Calls at once and then faster and faster, with the number of the call, until it is stopped. Every press has its own. */
export function startRepeating(onRepeat: (count: number) => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isStopped = false;
  let count = 0;
  let interval = start;
  let elapsed = 0;

  const repeat = (): void => {
    onRepeat(++count);
    // The step itself may have stopped the press: the bound is reached, the button disabled.
    if (isStopped) return;
    timer = setTimeout(repeat, interval);
    elapsed += interval;
    interval = elapsed >= fastAfter ? fast : Math.max(fast, interval - (start - fast) / steps);
  };
  repeat();

  return () => {
    isStopped = true;
    clearTimeout(timer);
  };
}
