/**
 * Milliseconds that the page's main thread works while `run` goes on, and those of its longest task: time of the processor,
 * not of the clock, so that other programs on the machine do not count.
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
  // Browsers keep an idle page in store.
  return [...threads.values()].reduce((one, other) => (one.busy > other.busy ? one : other));
}
