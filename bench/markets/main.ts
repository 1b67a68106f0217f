import '../../src/design/theme/theme.css';
import './page.css';
import { rush, stream } from './feed';

const root = document.getElementById('root');
if (!root) throw new Error('The page has no root');

const isBare = location.search === '?bare';
const take = isBare ? (await import('./bare')).openBarePage(root) : await (await import('./appPage')).openAppPage(root);

const bench = {
  stop: (): void => undefined,
  frames: 0,
  longestFrame: 0,
  start(rate: number): void {
    bench.stop();
    bench.longestFrame = 0;
    bench.stop = stream(rate, take);
  },
  rush: (count: number) => rush(count, take),
};

const count = (): void => {
  bench.frames++;
  requestAnimationFrame(count);
};
count();

// Only frames of more than 50 ms are told.
new PerformanceObserver((list) => {
  for (const { duration } of list.getEntries()) bench.longestFrame = Math.max(bench.longestFrame, duration);
}).observe({ type: 'long-animation-frame' });

Object.assign(window, { bench });
