import { judge } from './judge.mjs';

const isShort = process.argv.includes('--short');
const seconds = isShort ? 2 : 3;
/** Other programs disturb single measurements, so each page's best one counts. */
const turns = isShort ? 2 : 4;
/** Milliseconds; users notice longer ones. */
const longestTask = 50;

const percent = (share) => `${(share * 100).toFixed(1)} %`.padStart(9);

/** Time per text update, because a page that renders less often updates fewer texts. */
const effort = ({ busy, texts }) => busy / (texts || 1);

/**
 * Prints the share of its main thread that the app's page uses and its renders per second, next to a bare page that updates
 * at the same rate. `ratio` compares the time per text update. The last column is a bare page that updates in every frame:
 * it shows what throttling saves.
 */
export async function compare(measure, loads) {
  console.log(`${'Main thread'.padEnd(40)}      app   rounds     bare   rounds    ratio  longest   bare in every frame`);
  for (const { label, load, slowdown = 1, maxBusy, maxRatio = 1.5 } of loads) {
    const best = {};
    for (let turn = 0; turn < turns; turn++) {
      for (const side of ['app', 'bare', 'frames']) {
        const found = await measure(side, load, slowdown, seconds);
        if (!best[side] || found.busy < best[side].busy) best[side] = found;
      }
    }
    const { app, bare, frames } = best;
    const ratio = effort(app) / effort(bare);
    const verdict = judge(
      ['ratio', ratio, maxRatio],
      ['main thread', app.busy, maxBusy ?? 1],
      ['longest task', app.longest, longestTask * slowdown],
    );
    const pages = [app, bare].map(({ busy, rounds }) => percent(busy) + (rounds ? rounds.toFixed(1) : '').padStart(9));
    const figures = [...pages, ratio.toFixed(2).padStart(9), `${app.longest.toFixed(0)} ms`.padStart(9)];
    console.log(`${label.padEnd(40)}${figures.join('')} ${percent(frames.busy)}${verdict}`);
  }
}
