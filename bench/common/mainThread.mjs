/**
 * Returns how many milliseconds the page's main thread works during `run`, and its longest task. Measures CPU time, so that
 * other programs on the machine do not count.
 */
export async function mainThread(browser, page, run) {
  await browser.startTracing(page, { categories: ['-*', 'toplevel'] });
  await run();
  const { traceEvents } = JSON.parse(String(await browser.stopTracing()));
  const threads = new Map();
  for (const { name, pid, tid, args } of traceEvents) {
    if (name === 'thread_name' && args.name === 'CrRendererMain') threads.set(`${pid} ${tid}`, { busy: 0, longest: 0 });
  }
  for (const { name, pid, tid, tdur = 0 } of traceEvents) {
    const thread = name === 'ThreadControllerImpl::RunTask' ? threads.get(`${pid} ${tid}`) : undefined;
    if (!thread) continue;
    thread.busy += tdur / 1000;
    thread.longest = Math.max(thread.longest, tdur / 1000);
  }
  // Browsers keep a spare idle page.
  return [...threads.values()].reduce((one, other) => (one.busy > other.busy ? one : other));
}
