// Measures a chart of 10,000 candles with volume and two indicators at ten ticks a second, compared with the bare chart
// package showing the same. `--short` measures for a shorter time.
import { compare } from './common/compare.mjs';
import { withPages } from './common/pages.mjs';

await withPages('chart', 5400, async ({ measure }) => {
  await compare(measure, [
    { label: '10,000 candles', load: [100] },
    { label: '10,000 candles, 4× slower', load: [100], slowdown: 4 },
  ]);
});
