// Measures presses of the built app for a CPU that is four times slower, compared with a minimal page: the same content, styles and
// animation without the app's code, and the bare chart package. `--short` measures fewer turns.
import { submitLogin, typeCode, withBuiltApp } from './common/builtApp.mjs';
import { judge } from './common/judge.mjs';
import { mainThread, markPress } from './common/mainThread.mjs';
import { copyPage, minimalPage } from './common/minimalPage.mjs';

const turns = process.argv.includes('--short') ? 2 : 5;
/** Multiplies the CPU time: while other programs run, the browser's own slowdown varies by a factor of two. */
const slowdown = 4;
/** Milliseconds from a press to the next frame. */
const longestResponse = 200;
/** The app also checks whether a page may open, keeps its state and renders it with React. */
const maxRatio = 3;

const signIn = async (page) => {
  await submitLogin(page);
  await typeCode(page, 2);
  await page.waitForURL(/\/markets$/);
  await page.getByText('EURUSD').first().waitFor();
};

const presses = [
  {
    label: 'Country list',
    open: (page) => page.goto('/login'),
    target: (page) => page.getByRole('button', { name: /country/i }),
    result: (page) => page.getByRole('dialog').getByRole('button', { name: /Zimbabwe/ }),
  },
  {
    label: 'Page change',
    open: async (page) => {
      await signIn(page);
      await page.getByRole('link', { name: 'Profile' }).click();
    },
    target: (page) => page.getByRole('button', { name: 'Alex Morgan' }),
    result: (page) => page.getByRole('button', { name: 'Log out' }),
  },
  {
    label: 'First chart',
    open: signIn,
    target: (page) => page.getByText('EURUSD').first(),
    result: (page) => page.locator('[data-drawn] canvas').first(),
  },
];

await withBuiltApp(5420, async ({ browser, openPhone }) => {
  async function measure({ open, target, result }, minimal) {
    const { context, page } = await openPhone({ serviceWorkers: 'block' });
    if (minimal) await page.route('/minimal', (route) => route.fulfill({ contentType: 'text/html', body: minimal }));
    await (minimal ? page.goto('/minimal') : open(page));
    await target(page).waitFor();
    // The app prefetches the next pages when it is idle.
    await page.waitForTimeout(minimal ? 500 : 3000);
    const before = await copyPage(page);
    await markPress(page);
    const work = await mainThread(browser, page, async () => {
      await target(page).tap();
      await result(page).waitFor({ state: 'attached' });
      await page.waitForTimeout(1000);
    });
    const after = await copyPage(page);
    await context.close();
    return { ...work, minimal: minimalPage(before, after) };
  }

  const column = (text) => text.padStart(14);
  console.log(`${'Presses, 4× slower'.padEnd(24)}${['next frame', 'in all', 'minimal page', 'ratio'].map(column).join('')}`);
  for (const press of presses) {
    const fastest = { response: Infinity, app: Infinity, bare: Infinity };
    for (let turn = 0; turn < turns; turn++) {
      const app = await measure(press);
      const bare = await measure(press, app.minimal);
      fastest.response = Math.min(fastest.response, app.response * slowdown);
      fastest.app = Math.min(fastest.app, app.busy * slowdown);
      fastest.bare = Math.min(fastest.bare, bare.busy * slowdown);
    }
    const ratio = fastest.app / fastest.bare;
    const verdict = judge(['next frame', fastest.response, longestResponse], ['ratio', ratio, maxRatio]);
    const times = [fastest.response, fastest.app, fastest.bare].map((time) => column(`${time.toFixed(0)} ms`));
    console.log(`${press.label.padEnd(24)}${times.join('')}${column(ratio.toFixed(2))}${verdict}`);
  }
});
