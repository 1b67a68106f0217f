const tasks = new Set<() => void>();
let timer: ReturnType<typeof setInterval> | undefined;

/** One timer for all countdowns. It stops while the page is hidden. */
export function everySecond(task: () => void): () => void {
  tasks.add(task);
  timer ??= setInterval(() => {
    if (document.hidden) return;
    for (const each of tasks) each();
  }, 1000);
  return () => {
    tasks.delete(task);
    if (tasks.size > 0) return;
    clearInterval(timer);
    timer = undefined;
  };
}
