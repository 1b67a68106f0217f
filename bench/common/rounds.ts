import { FrameThrottle } from '../../src/trading/model/quotes/frameThrottle';
import { side } from './side';

/** Returns a function that requests an update: throttled like the app, or in every frame. */
export function rounds(write: () => void): () => void {
  if (side !== 'frames') {
    const paced = new FrameThrottle(write);
    return () => paced.ask();
  }
  let isWaiting = false;
  return () => {
    if (isWaiting) return;
    isWaiting = true;
    requestAnimationFrame(() => {
      isWaiting = false;
      write();
    });
  };
}
