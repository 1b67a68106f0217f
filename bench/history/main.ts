import '../../src/design/theme/theme.css';
import './page.css';
import { isRead, openHistory, startService } from './appPage';

const root = document.getElementById('root');
if (!root) throw new Error('The page has no root');

const aFrame = () => new Promise((resolve) => requestAnimationFrame(resolve));
const aMoment = () => new Promise((resolve) => setTimeout(resolve));
const isThere = (): boolean => root.querySelector('button + button') !== null;

let service = startService();
let close: (() => void) | undefined;

Object.assign(window, {
  bench: {
    /** Milliseconds until a history is rendered: after a restart from the database, otherwise from memory. */
    async open(count: number, isNewStart: boolean): Promise<number> {
      close?.();
      if (isNewStart) service = startService();
      await aFrame();
      const start = performance.now();
      close = openHistory(root, service, count);
      while (!isThere()) await aMoment();
      await aFrame();
      return performance.now() - start;
    },

    /** Scrolls to a fraction of the full height. */
    async scroll(part: number): Promise<void> {
      root.scrollTop = root.scrollHeight * part;
      await aFrame();
      await aFrame();
    },

    isRead: (count: number): boolean => isRead(service, count),
  },
});
