// The markets page under a storm of quotes, against a bare page that writes the same texts straight into its cells.
// `--short` measures for a shorter time and with fewer quotes.
import { withPages } from './common/pages.mjs';

const isShort = process.argv.includes('--short');
const seconds = isShort ? 2 : 5;
const minute = isShort ? 60_000 : 600_000;
const wanted = { ratio: 1.5, frame: 50, growth: 1 };

async function heapAfter({ page, session, metric }, quotes) {
  await page.evaluate((count) => window.bench.rush(count), quotes);
  for (let i = 0; i < 3; i++) await session.send('HeapProfiler.collectGarbage');
  return (await metric('JSHeapUsedSize')) / 1024 / 1024;
}

let isFine = true;
const judge = (holds) => {
  isFine &&= holds;
  return holds ? '' : '  ✗';
};

await withPages('markets', 5380, async ({ open, measure }) => {
  console.log('Main-thread time for each frame (ms)      app   bare  ratio  longest frame');
  for (const slowdown of [1, 4]) {
    for (const rate of [1000, 10_000]) {
      const app = await measure('app', rate, slowdown, seconds);
      const bare = await measure('bare', rate, slowdown, seconds);
      const ratio = app.time / bare.time;
      const frame = Math.max(app.longestFrame, bare.longestFrame);
      const label = `${rate} quotes a second${slowdown > 1 ? `, ${slowdown}× slower` : ''}`;
      console.log(
        `${label.padEnd(38)}${app.time.toFixed(2).padStart(7)}${bare.time.toFixed(2).padStart(7)}${ratio.toFixed(2).padStart(7)}  ${
          frame > 0 ? `${frame.toFixed(0)} ms` : `under ${wanted.frame} ms`
        }${judge(ratio <= wanted.ratio && frame <= wanted.frame)}`,
      );
    }
  }
  const side = await open('app');
  const first = await heapAfter(side, minute);
  const last = await heapAfter(side, minute * 9);
  console.log(
    `Heap after one minute of quotes ${first.toFixed(2)} MB, after ten ${last.toFixed(2)} MB${judge(last - first < wanted.growth)}`,
  );
});
process.exitCode = isFine ? 0 : 1;
