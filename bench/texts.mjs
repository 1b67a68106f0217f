// Measures 10,000 lookups of messages in the browser against the limit.
import { judge } from './common/judge.mjs';
import { withPages } from './common/pages.mjs';

const limit = 20;

await withPages('texts', 5355, async ({ open }) => {
  const { page } = await open('app');
  for (const [name, time] of await page.evaluate(() => window.bench)) {
    console.log(`10,000 lookups ${name.padEnd(20)}${time.toFixed(1).padStart(6)} ms${judge(['time', time, limit])}`);
  }
});
