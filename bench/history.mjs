// Measures a money history of 5,000 movements: scrolling down to the first one, scrolling through, and opening it again,
// compared with one of 50. `--short` uses 1,000.
import { judge } from './common/judge.mjs';
import { withPages } from './common/pages.mjs';

const many = process.argv.includes('--short') ? 1000 : 5000;
const few = 50;
const longestFrame = 50;
/** One frame; users cannot notice less. */
const slowerBy = 16;

const median = (times) => times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)];

await withPages('history', 5400, async ({ open }) => {
  const { page, metric } = await open('app');
  const openHistory = (count, isNewStart = false) => page.evaluate(([size, isNew]) => window.bench.open(size, isNew), [count, isNewStart]);

  /** CPU milliseconds of the main thread for one step. */
  async function workOf(part) {
    const before = await metric('TaskDuration');
    await page.evaluate((place) => window.bench.scroll(place), part);
    return ((await metric('TaskDuration')) - before) * 1000;
  }
  async function readToTheEnd(count) {
    await openHistory(count);
    const work = [];
    while (!(await page.evaluate((size) => window.bench.isRead(size), count))) work.push(await workOf(1));
    return Math.max(...work);
  }
  async function scrollThrough() {
    const work = [];
    for (let step = 0; step < 200; step++) work.push(await workOf(step < 100 ? step / 5000 : ((step * 37) % 100) / 100));
    return Math.max(...work);
  }
  const print = (what, longest) =>
    console.log(`${what.padEnd(44)}${longest.toFixed(0).padStart(4)} ms${judge(['frame', longest, longestFrame])}`);

  await readToTheEnd(few);
  print(`Longest frame, reading ${many} movements`, await readToTheEnd(many));
  print('Longest frame, scrolling and leaping', await scrollThrough());

  for (const [isNewStart, from] of [
    [true, 'the device'],
    [false, 'memory'],
  ]) {
    const times = { [few]: [], [many]: [] };
    for (let round = 0; round < 11; round++) for (const count of [few, many]) times[count].push(await openHistory(count, isNewStart));
    const [short, long] = [median(times[few]), median(times[many])];
    console.log(
      `Opened from ${from}: ${short.toFixed(0)} ms with ${few}, ${long.toFixed(0)} ms with ${many}${judge(['difference', long - short, slowerBy])}`,
    );
  }
});
