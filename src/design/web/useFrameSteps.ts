import { useEffect } from 'react';
import { placeNow } from '../layers/backButton';

/** Number of history entries up to the current one. */
function stepsSoFar(): number {
  const { navigation } = window;
  const above = navigation ? navigation.entries().length - 1 - placeNow() : 0;
  return history.length - above;
}

/**
 * External pages add entries to the browser's history. Without their frame these entries do nothing, and the back button
 * would need a press for each: they are skipped when the frame is removed.
 */
export function useFrameSteps(): void {
  useEffect(() => {
    const [place, before] = [placeNow(), stepsSoFar()];
    return () => {
      const left = stepsSoFar() - before;
      if (left > 0 && placeNow() === place) history.go(-left);
    };
  }, []);
}
