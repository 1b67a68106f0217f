import { defer, filter, fromEvent, map, merge, Subject, skip, startWith } from 'rxjs';

/** Whether the page is visible. */
export const isVisible$ = defer(() =>
  fromEvent(document, 'visibilitychange').pipe(
    startWith(undefined),
    map(() => !document.hidden),
  ),
);

/** The broker can be reached again. `Connectivity` reports it. */
export const brokerReturns = new Subject<void>();

/** Moments at which a new attempt to connect is likely to succeed. */
export const wakeUps = defer(() => merge(brokerReturns, fromEvent(window, 'online'), isVisible$.pipe(skip(1), filter(Boolean))));
