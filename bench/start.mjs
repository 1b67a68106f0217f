// Measures the built app on a slow phone network with an empty cache: when the logo appears, when the start page is usable,
// and how long the first live price takes after the last digit of the access code. These are wall-clock times, so other
// programs on the machine count.

import { submitLogin, typeCode, withBuiltApp } from './common/builtApp.mjs';
import { judge } from './common/judge.mjs';

const turns = process.argv.includes('--short') ? 1 : 5;
/** Milliseconds for a round trip, bytes a second. */
const slow4G = { latency: 150, bandwidth: { down: 1_600_000 / 8, up: 750_000 / 8 } };

async function startPage(openPhone, path) {
  const { context, page } = await openPhone();
  await page.goto(path, { waitUntil: 'commit' });
  await page.waitForFunction(() => document.getElementById('start_signin_btn'), undefined, { polling: 'raf' });
  const times = await page.evaluate(() => [performance.getEntriesByName('first-contentful-paint')[0]?.startTime ?? 0, performance.now()]);
  await context.close();
  return times;
}

/** Types the code as often as it is requested, and returns how long the first live price takes after that. */
async function firstPrice(page, repeats) {
  await page.getByRole('button', { name: '1', exact: true }).waitFor();
  const price = page.evaluate(
    () =>
      new Promise((resolve) => {
        let last = 0;
        addEventListener('pointerdown', () => (last = performance.now()), true);
        const look = () => {
          const cell = [...document.querySelectorAll('li button span')].find((each) => /^\d[\d.,]+\d$/.test(each.textContent));
          if (cell && !cell.closest('[data-stale]')) resolve(performance.now() - last);
          else requestAnimationFrame(look);
        };
        look();
      }),
  );
  await typeCode(page, repeats);
  return price;
}

async function prices(openPhone) {
  const { context, page } = await openPhone();
  await submitLogin(page);
  const first = await firstPrice(page, 2);
  await page.waitForTimeout(3000);
  await page.reload();
  const again = await firstPrice(page, 1);
  await context.close();
  return [first, again];
}

const median = (times) => times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)];
function print(what, times, limit) {
  const time = median(times);
  console.log(`${what.padEnd(52)}${time.toFixed(0).padStart(5)} ms${judge(['time', time, limit])}`);
}

await withBuiltApp(
  5410,
  async ({ openPhone }) => {
    const measured = { open: [], link: [], price: [] };
    for (let turn = 0; turn < turns; turn++) {
      measured.open.push(await startPage(openPhone, '/'));
      measured.link.push(await startPage(openPhone, '/start'));
      measured.price.push(await prices(openPhone));
    }
    const column = (rows, index) => rows.map((row) => row[index]);
    print('The mark is seen after', column(measured.open, 0), 1500);
    // The logo always stays for two seconds.
    print('Start page can be used after, behind the mark', column(measured.open, 1), 2700);
    print('Start page can be used after, by its own address', column(measured.link, 1), 2400);
    print('First live price after a new code', column(measured.price, 0), 800);
    print('First live price after the known code', column(measured.price, 1), 1600);
  },
  slow4G,
);
