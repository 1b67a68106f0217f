// Measures the markets page under heavy quote traffic, compared with a bare page that renders the same prices into the same
// rows as often. `--short` measures for a shorter time.
import { compare } from './common/compare.mjs';
import { judge } from './common/judge.mjs';
import { withPages } from './common/pages.mjs';

const isShort = process.argv.includes('--short');
const quotes = isShort ? 60_000 : 600_000;
/** Megabytes. */
const maxGrowth = 1;

await withPages('markets', 5380, async ({ open, measure, scriptOf, broker }) => {
  await compare(measure, [
    { label: '10,000 quotes a second, 50 messages', load: [10_000, 20] },
    { label: '10,000, 50 messages, 4× slower', load: [10_000, 20], slowdown: 4, maxBusy: 0.2 },
    // The broker's real rate.
    { label: '10,000, 2 messages, 4× slower', load: [10_000, 500], slowdown: 4, maxBusy: 0.2 },
  ]);

  const { page, session, metric } = await open('app');
  const script = await scriptOf(10_000, 20);
  const heapAfter = async (count) => {
    await broker.rush(script, count / 200);
    await page.waitForTimeout(1000);
    for (let i = 0; i < 3; i++) await session.send('HeapProfiler.collectGarbage');
    return (await metric('JSHeapUsedSize')) / 1024 / 1024;
  };
  const first = await heapAfter(quotes);
  const last = await heapAfter(quotes * 9);
  const verdict = judge(['growth', last - first, maxGrowth]);
  console.log(`Heap after ${quotes} quotes ${first.toFixed(2)} MB, after ten times as many ${last.toFixed(2)} MB${verdict}`);
});
