// Measures 200 open trades in 40 instruments, all expanded, under 2,000 quotes and two full lists of orders a second,
// compared with a bare page that updates the same texts as often. `--short` measures for a shorter time.
import { compare } from './common/compare.mjs';
import { judge } from './common/judge.mjs';
import { withPages } from './common/pages.mjs';

await withPages('portfolio', 5390, async ({ open, measure, scriptOf, broker }) => {
  // The bare page ignores the lists of orders, which the app reads in exact decimals to learn the charges.
  const maxRatio = 1.8;
  await compare(measure, [
    { label: '2,000 quotes a second', load: [2000, 20], maxRatio },
    { label: '2,000, 4× slower', load: [2000, 20], slowdown: 4, maxRatio },
  ]);

  const { streams } = await scriptOf(2000, 20);
  const { page } = await open('app');
  const [list] = streams[1].messages;
  const [before, after] = await page.evaluate(() => ['1.02090', '1.02100'].map(window.bench.oneQuote));
  await page.locator('[data-symbol]').last().waitFor();
  // Twice, because a single list does not tell the charges.
  for (const message of [before, list, list]) broker.say(message);
  // Waits until nothing has moved for a second.
  await page.evaluate(
    () =>
      new Promise((resolve) => {
        window.touched = new Set();
        let rest = setTimeout(resolve, 1000);
        new MutationObserver((changes) => {
          clearTimeout(rest);
          rest = setTimeout(resolve, 1000);
          for (const { target } of changes) {
            const element = target instanceof Element ? target : target.parentElement;
            window.touched.add(element?.closest('[data-symbol]')?.dataset.symbol ?? 'the page');
          }
        }).observe(document.body, { subtree: true, childList: true, characterData: true, attributes: true });
      }),
  );
  await page.evaluate(() => window.touched.clear());
  broker.say(after);
  await page.waitForFunction(() => window.touched.size > 0);
  await page.waitForTimeout(500);
  const touched = await page.evaluate(() => [...window.touched]);
  console.log(`One quote touches the cards of: ${touched.join(', ')}${judge(['cards', touched.length, 1])}`);
});
