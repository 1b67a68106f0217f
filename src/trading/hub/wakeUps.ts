import { defer, filter, fromEvent, merge } from 'rxjs';

/** Moments at which a new connection is likely to come about. */
export const wakeUps = defer(() =>
  merge(fromEvent(window, 'online'), fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden))),
);
