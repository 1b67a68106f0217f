const tasks = new Set<() => void>();
let timer: ReturnType<typeof setInterval> | undefined;

/** One clock for all countdowns. It rests while nobody can see them. */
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
