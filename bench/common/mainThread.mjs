/**
 * Returns how many milliseconds the page's main thread works during `run`, its longest task, and after `markPress` the work from the
 * press to the next frame. Measures CPU time, so that other programs on the machine do not count.
 */
export async function mainThread(browser, page, run) {
  await browser.startTracing(page, { categories: ['-*', 'toplevel', 'blink.user_timing'] });
  await run();
  const { traceEvents } = JSON.parse(String(await browser.stopTracing()));
  const timeOf = (mark) => traceEvents.find(({ name }) => name === mark)?.ts;
  const [press = 0, frame = 0] = [timeOf('press'), timeOf('frame')];
  const threads = new Map();
  for (const { name, pid, tid, args } of traceEvents) {
    if (name === 'thread_name' && args.name === 'CrRendererMain') threads.set(`${pid} ${tid}`, { busy: 0, longest: 0, response: 0 });
  }
  for (const { name, pid, tid, ts, dur = 0, tdur = 0 } of traceEvents) {
    const thread = name === 'ThreadControllerImpl::RunTask' ? threads.get(`${pid} ${tid}`) : undefined;
    if (!thread || ts + dur < press) continue;
    thread.busy += tdur / 1000;
    thread.longest = Math.max(thread.longest, tdur / 1000);
    if (ts < frame) thread.response += tdur / 1000;
  }
  // Browsers keep a spare idle page.
  return [...threads.values()].reduce((one, other) => (one.busy > other.busy ? one : other));
}

/** Marks the next click and the frame after it, for `mainThread`. */
export const markPress = (page) =>
  page.evaluate(() => {
    const press = () => {
      performance.mark('press');
      // The task that runs this also renders the frame.
      requestAnimationFrame(() => performance.mark('frame'));
    };
    addEventListener('click', press, { capture: true, once: true });
  });
