// A chart of 10,000 candles with volume and two indicators under ten ticks a second, against the bare chart package with the same
// candles and indicators. `--short` measures for a shorter time.
import { withPages } from './common/pages.mjs';

const seconds = process.argv.includes('--short') ? 4 : 10;
const rounds = 2;
const most = 1.3;

await withPages('chart', 5400, async ({ open }) => {
  /** Milliseconds of main-thread time for each tick. */
  async function measure(side, slowdown) {
    const { context, page, session, metric } = await open(side);
    await page.waitForFunction(() => window.bench.isDrawn());
    await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
    await page.evaluate(() => window.bench.start(10));
    await page.waitForTimeout(1500);
    const look = async () => ({ ticks: await page.evaluate(() => window.bench.ticks), time: await metric('TaskDuration') });
    const picture = await page.screenshot();
    const before = await look();
    await page.waitForTimeout(seconds * 1000);
    const after = await look();
    if (picture.equals(await page.screenshot())) throw new Error(`The ${side} chart does not move`);
    await context.close();
    return ((after.time - before.time) * 1000) / (after.ticks - before.ticks);
  }

  console.log('Main-thread time for each tick (ms)       app   bare  ratio');
  for (const slowdown of [1, 4]) {
    const [app, bare] = [[], []];
    for (let round = 0; round < rounds; round++) {
      app.push(await measure('app', slowdown));
      bare.push(await measure('bare', slowdown));
    }
    const [ours, theirs] = [Math.min(...app), Math.min(...bare)];
    const ratio = ours / theirs;
    const figures = [ours, theirs, ratio].map((figure) => figure.toFixed(2).padStart(7)).join('');
    console.log(`${`10,000 candles${slowdown > 1 ? `, ${slowdown}× slower` : ''}`.padEnd(38)}${figures}${ratio <= most ? '' : '  ✗'}`);
    if (ratio > most) process.exitCode = 1;
  }
});
