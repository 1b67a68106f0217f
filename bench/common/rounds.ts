import { pause } from '../../src/trading/model/quoteBook';
import { side } from './side';

/** Gives back what asks for a round of writing: as often as the app has one, or in every frame. */
export function rounds(write: () => void): () => void {
  const least = side === 'frames' ? 0 : pause;
  let isWaiting = false;
  let last = 0;
  const run = (): void => {
    isWaiting = false;
    last = performance.now();
    write();
  };
  return () => {
    if (isWaiting) return;
    isWaiting = true;
    const wait = last + least - performance.now();
    if (wait > 0) setTimeout(() => requestAnimationFrame(run), wait);
    else requestAnimationFrame(run);
  };
}
