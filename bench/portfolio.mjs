// 200 open trades in 40 instruments, all unfolded, under 2,000 quotes and two complete lists of orders a second, against a bare
// page that writes the same texts straight into its cells. `--short` measures for a shorter time.
import { withPages } from './common/pages.mjs';

const seconds = process.argv.includes('--short') ? 3 : 10;
const most = 1.5;

await withPages('portfolio', 5390, async ({ open, measure }) => {
  console.log('Main-thread time for each frame (ms)      app   bare  ratio');
  for (const slowdown of [1, 4]) {
    const app = await measure('app', 2000, slowdown, seconds);
    const bare = await measure('bare', 2000, slowdown, seconds);
    const ratio = app.time / bare.time;
    const figures = [app.time, bare.time, ratio].map((figure) => figure.toFixed(2).padStart(7)).join('');
    console.log(
      `${`2000 quotes a second${slowdown > 1 ? `, ${slowdown}× slower` : ''}`.padEnd(38)}${figures}${ratio <= most ? '' : '  ✗'}`,
    );
    if (ratio > most) process.exitCode = 1;
  }

  const { page } = await open('app');
  const touched = await page.evaluate(() => window.bench.touchedByOneQuote());
  const isFine = touched.length === 1;
  console.log(`One quote touches the cards of: ${touched.join(', ')}${isFine ? '' : '  ✗ more than its own'}`);
  if (!isFine) process.exitCode = 1;
});
