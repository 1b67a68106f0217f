import { useEffect } from 'react';
import { placeNow } from '../layers/backButton';

/** How many steps of the browser's history lead up to the present one. */
function stepsSoFar(): number {
  const { navigation } = window;
  const above = navigation ? navigation.entries().length - 1 - placeNow() : 0;
  return history.length - above;
}

/**
 * Pages of the web add steps of their own to the browser's history. Once their frame is gone these lead nowhere, and the back button
 * would need a press for each of them: they are gone back over together with the frame.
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
