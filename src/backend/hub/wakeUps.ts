import { defer, filter, fromEvent, map, merge, skip, startWith } from 'rxjs';

/** Whether the app is on screen. */
export const isSeen = defer(() =>
  fromEvent(document, 'visibilitychange').pipe(
    startWith(undefined),
    map(() => !document.hidden),
  ),
);

/** Moments at which a new connection is likely to come about. */
export const wakeUps = defer(() => merge(fromEvent(window, 'online'), isSeen.pipe(skip(1), filter(Boolean))));
