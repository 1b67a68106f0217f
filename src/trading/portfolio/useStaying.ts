import { useEffect, useState } from 'react';

/** Like `isShown`, but stays true for `time` milliseconds afterwards, while the content disappears. */
export function useStaying(isShown: boolean, time: number): boolean {
  const [isStaying, setStaying] = useState(isShown);
  if (isShown && !isStaying) setStaying(true);
  useEffect(() => {
    if (isShown) return;
    const timer = setTimeout(() => setStaying(false), time);
    return () => clearTimeout(timer);
  }, [isShown, time]);
  return isStaying;
}
