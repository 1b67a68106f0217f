import { defer, filter, fromEvent, map, merge, skip, startWith } from 'rxjs';

/** Whether the page is visible. */
export const isSeen$ = defer(() =>
  fromEvent(document, 'visibilitychange').pipe(
    startWith(undefined),
    map(() => !document.hidden),
  ),
);

/** Moments at which a new attempt to connect is likely to succeed. */
export const wakeUps = defer(() => merge(fromEvent(window, 'online'), isSeen$.pipe(skip(1), filter(Boolean))));
