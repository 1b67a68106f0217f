const isShort = process.argv.includes('--short');
const seconds = isShort ? 2 : 3;
/** Other programs disturb single measurements: each page's best one stands. */
const turns = isShort ? 2 : 4;
const mostTimes = 1.5;
/** Milliseconds; longer ones are felt under a finger. */
const longestTask = 50;

const percent = (share) => `${(share * 100).toFixed(1)} %`.padStart(9);

/**
 * Which part of its main thread the app's page needs, and the bare one that does the same work. What the app saves by writing
 * less than in every frame is a figure of its own: the last column is a bare page that does.
 */
export async function compare(measure, loads) {
  console.log(`${'Main thread'.padEnd(40)}      app     bare    ratio  longest   bare in every frame`);
  for (const { label, load, slowdown = 1, mostBusy } of loads) {
    const best = {};
    for (let turn = 0; turn < turns; turn++) {
      for (const side of ['app', 'bare', 'frames']) {
        const found = await measure(side, load, slowdown, seconds);
        if (!best[side] || found.busy < best[side].busy) best[side] = found;
      }
    }
    const { app, bare, frames } = best;
    const ratio = app.busy / bare.busy;
    if (app.texts < bare.texts * 0.9) throw new Error(`The app writes ${app.texts} texts a second, the bare page ${bare.texts}`);
    const isLight = mostBusy === undefined ? ratio <= mostTimes : app.busy <= mostBusy;
    const isFine = isLight && app.longest <= longestTask * slowdown;
    const figures = [percent(app.busy), percent(bare.busy), ratio.toFixed(2).padStart(9), `${app.longest.toFixed(0)} ms`.padStart(9)];
    console.log(`${label.padEnd(40)}${figures.join('')} ${percent(frames.busy)}${isFine ? '' : '  ✗'}`);
    if (!isFine) process.exitCode = 1;
  }
}
