// Measures the longest task while the history of an account with 1,000 trades closed in ninety days opens.
import { judge } from './common/judge.mjs';
import { mainThread } from './common/mainThread.mjs';
import { withPages } from './common/pages.mjs';

const count = 1000;
/** Milliseconds. */
const max = 50;

await withPages('closedTrades', 5350, async ({ open }) => {
  const { page, context } = await open('app');
  const show = () => page.evaluate((trades) => window.bench.open(trades), count);
  await show();
  const { busy, longest } = await mainThread(context.browser(), page, show);
  const verdict = judge(['longest task', longest, max]);
  console.log(`${count} closed trades: ${busy.toFixed(0)} ms, the longest task ${longest.toFixed(0)}${verdict}`);
});
