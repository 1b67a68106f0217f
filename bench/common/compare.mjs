const isShort = process.argv.includes('--short');
const seconds = isShort ? 2 : 3;
/** Other programs disturb single measurements: each page's best one stands. */
const turns = isShort ? 2 : 4;
const mostTimes = 1.5;
/** Milliseconds; longer ones are felt under a finger. */
const longestTask = 50;

const percent = (share) => `${(share * 100).toFixed(1)} %`.padStart(9);

/** Time for each text: who paints slowly writes less often. */
const effort = ({ busy, texts }) => busy / (texts || 1);

/**
 * Which part of its main thread the app's page needs, in how many rounds a second, and a bare one that shows the same by the same
 * rule. `ratio` compares their time for each text. What is saved by writing less than in every frame is a figure of its own: the
 * last column is a bare page that does.
 */
export async function compare(measure, loads) {
  console.log(`${'Main thread'.padEnd(40)}      app   rounds     bare   rounds    ratio  longest   bare in every frame`);
  for (const { label, load, slowdown = 1, mostBusy } of loads) {
    const best = {};
    for (let turn = 0; turn < turns; turn++) {
      for (const side of ['app', 'bare', 'frames']) {
        const found = await measure(side, load, slowdown, seconds);
        if (!best[side] || found.busy < best[side].busy) best[side] = found;
      }
    }
    const { app, bare, frames } = best;
    const ratio = effort(app) / effort(bare);
    const isLight = ratio <= mostTimes && (mostBusy === undefined || app.busy <= mostBusy);
    const isFine = isLight && app.longest <= longestTask * slowdown;
    const pages = [app, bare].map(({ busy, rounds }) => percent(busy) + (rounds ? rounds.toFixed(1) : '').padStart(9));
    const figures = [...pages, ratio.toFixed(2).padStart(9), `${app.longest.toFixed(0)} ms`.padStart(9)];
    console.log(`${label.padEnd(40)}${figures.join('')} ${percent(frames.busy)}${isFine ? '' : '  ✗'}`);
    if (!isFine) process.exitCode = 1;
  }
}
