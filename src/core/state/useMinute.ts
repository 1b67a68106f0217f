import { useEffect, useMemo, useState } from 'react';
import { brokerClock } from '../brokerClock';

const minute = 60_000;
const countMinutes = (): number => Math.floor(brokerClock.now() / minute);

/** The current minute, for ages of what is on screen. The component renders again when the next one has begun. */
export function useMinute(): Date {
  const [minutes, setMinutes] = useState(countMinutes);
  useEffect(() => {
    const timer = setInterval(() => setMinutes(countMinutes()), minute / 4);
    return () => clearInterval(timer);
  }, []);
  return useMemo(() => new Date(minutes * minute), [minutes]);
}
