import { useEffect, useState } from 'react';

/** Milliseconds. */
const arrival = 300;

/** Whether a message has just appeared. A press was then meant for what it covers, and has to reach that. */
export function useArrival(): boolean {
  const [isArriving, setArriving] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => setArriving(false), arrival);
    return () => clearTimeout(timer);
  }, []);
  return isArriving;
}
