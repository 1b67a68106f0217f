import { delayWhen, filter, Subject, timer } from 'rxjs';
import type { JsonObject } from '../core/wire/json';

/** A push message of the broker. */
export interface PushMessage {
  readonly title: string;
  readonly body: string;
  /** Address of a picture. */
  readonly image: string | undefined;
  /** Number of the trading account concerned. */
  readonly accountNumber: string | undefined;
  /** Also shown while nobody is signed in. */
  readonly isForEverybody: boolean;
  /** Id in the list of notifications. */
  readonly id: string | undefined;
  /** Page of the app to open. */
  readonly link: string | undefined;
  /** All fields as received, for the feature that the message is about. */
  readonly data: JsonObject;
}

/** Longest random pause in milliseconds before the broker is asked: a message may have gone to all its clients. */
export const maxJitter = 3_000;

/** The messages that arrive while a user is signed in. Features subscribe in `whenStarted`, to refresh what they show. */
export class PushMessages {
  /** Undefined if messages may have been missed. */
  readonly arrivals = new Subject<PushMessage | undefined>();
  /** Moments to ask the broker for what a message may be about. None while the app is hidden: it asks when the user returns. */
  readonly refreshes = this.arrivals.pipe(
    filter(() => !document.hidden),
    delayWhen((message) => timer(message ? Math.random() * maxJitter : 0)),
  );

  dispose(): void {
    this.arrivals.complete();
  }
}
