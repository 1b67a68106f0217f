import { FrameThrottle } from '../../src/trading/model/quotes/frameThrottle';
import { side } from './side';

/** Gives back what asks for a round of writing: by the app's own rule, or in every frame. */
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
