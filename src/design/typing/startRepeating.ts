const start = 500;
const fast = 100;
const steps = 5;
const fastAfter = 3000;

/** Calls `onRepeat` at once, and then faster and faster with the number of the call, until it is stopped. */
export function startRepeating(onRepeat: (count: number) => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isStopped = false;
  let count = 0;
  let interval = start;
  let elapsed = 0;

  const repeat = (): void => {
    onRepeat(++count);
    // The call itself may have stopped the press, as when a limit disables the button.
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
