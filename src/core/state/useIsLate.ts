import { useEffect, useState } from 'react';

/** Milliseconds after which the user is told what the app waits for. */
const patience = 8_000;

/** Whether the component has been on screen for some seconds. */
export function useIsLate(): boolean {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), patience);
    return () => clearTimeout(timer);
  }, []);
  return isLate;
}
