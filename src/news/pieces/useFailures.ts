import { useEffect, useState } from 'react';
import { wakeUps } from '../../core/async/wakeUps';

/** Counts failures to load a picture. Starts again when the network may be back. */
export function useFailures(): readonly [count: number, fail: () => void] {
  const [count, setCount] = useState(0);
  useEffect(() => {
    if (count === 0) return;
    const waking = wakeUps.subscribe(() => setCount(0));
    return () => waking.unsubscribe();
  }, [count]);
  return [count, () => setCount(count + 1)];
}
