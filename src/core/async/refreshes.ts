import { defer, filter, map, merge, type Observable, repeat, timer } from 'rxjs';
import { brokerClock } from '../brokerClock';
import { isSeen$ } from './wakeUps';

const minute = 60_000;
const day = 24 * 60 * minute;
/** Milliseconds in the background after which the app asks for everything again. */
const longPause = 5 * minute;

/** The user returns to the app after some minutes. */
const returns$ = defer(() => {
  let lastSeen = Date.now();
  return isSeen$.pipe(
    map((isVisible) => {
      const pause = Date.now() - lastSeen;
      lastSeen = Date.now();
      return isVisible && pause >= longPause;
    }),
    filter(Boolean),
  );
});

/** A day has begun in UTC, as the broker counts. Spread over a minute, so that not all phones ask at once. */
const newDays$ = defer(() => timer(day - (brokerClock.now() % day) + (0.1 + Math.random()) * minute)).pipe(repeat());

/** Moments at which data from before may be outdated. */
export const refreshes$: Observable<unknown> = merge(returns$, newDays$);
