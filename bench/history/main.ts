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
    /** Milliseconds until a history stands there: after a new start from the device, else from what the app knows. */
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

    /** Scrolls to a part of the whole way down. */
    async scroll(part: number): Promise<void> {
      root.scrollTop = root.scrollHeight * part;
      await aFrame();
      await aFrame();
    },

    isRead: (count: number): boolean => isRead(service, count),
  },
});
