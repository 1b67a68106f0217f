import { defer, distinctUntilChanged, filter, interval, map, merge, type Observable, skip, startWith } from 'rxjs';
import { brokerClock } from '../brokerClock';
import { isVisible$ } from './wakeUps';

const minute = 60_000;
const day = 24 * 60 * minute;
/** Milliseconds in the background after which the app asks for everything again. */
const longPause = 5 * minute;

/** The user returns to the app after some minutes. */
const returns = defer(() => {
  let lastSeen = Date.now();
  return isVisible$.pipe(
    map((isVisible) => {
      const pause = Date.now() - lastSeen;
      lastSeen = Date.now();
      return isVisible && pause >= longPause;
    }),
    filter(Boolean),
  );
});

/**
 * A day has begun in UTC, as the broker counts. Looks every minute, because the clock may be corrected. So phones also ask at
 * different seconds.
 */
const newDays = interval(minute).pipe(
  startWith(0),
  map(() => Math.floor(brokerClock.now() / day)),
  distinctUntilChanged(),
  skip(1),
);

/** Moments at which data from before may be outdated. */
export const refreshes: Observable<unknown> = merge(returns, newDays);
