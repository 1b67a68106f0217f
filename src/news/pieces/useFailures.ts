import { useEffect, useState } from 'react';
import { wakeUps } from '../../backend/hub/wakeUps';

/** Counts how often a picture could not be had. When the line may be back, it is tried from the beginning. */
export function useFailures(): readonly [count: number, fail: () => void] {
  const [count, setCount] = useState(0);
  useEffect(() => {
    if (count === 0) return;
    const waking = wakeUps.subscribe(() => setCount(0));
    return () => waking.unsubscribe();
  }, [count]);
  return [count, () => setCount(count + 1)];
}
