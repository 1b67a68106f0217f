import '../../src/design/theme/theme.css';
import './page.css';
import { names, stream } from './feed';

const root = document.getElementById('root');
if (!root) throw new Error('The page has no root');

const isBare = location.search === '?bare';
const feed = isBare ? (await import('./bare')).openBarePage(root) : await (await import('./appPage')).openAppPage(root);
const aMoment = () => new Promise((resolve) => setTimeout(resolve, 300));

const bench = {
  frames: 0,
  longestFrame: 0,
  start: (rate: number): void => stream(rate, feed),

  /** The instruments whose cards change in any way after one quote and one unchanged list of orders. */
  async touchedByOneQuote(): Promise<readonly string[]> {
    const send = (bid: string): void => feed.quotes([{ symbol: names[2] ?? '', bid, ask: bid, time: 1, bidMove: 1, askMove: 1 }]);
    await aMoment();
    feed.orders();
    await aMoment();
    const touched = new Set<string>();
    const observer = new MutationObserver((changes) => {
      for (const { target } of changes) {
        const element = target instanceof Element ? target : target.parentElement;
        touched.add(element?.closest<HTMLElement>('[data-symbol]')?.dataset.symbol ?? 'the page');
      }
    });
    observer.observe(document.body, { subtree: true, childList: true, characterData: true, attributes: true });
    feed.orders();
    send('1.02100');
    await aMoment();
    return [...touched];
  },
};

const count = (): void => {
  bench.frames++;
  requestAnimationFrame(count);
};
count();

Object.assign(window, { bench });
