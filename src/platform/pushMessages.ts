import { Subject } from 'rxjs';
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

/** The messages that arrive while a user is signed in. Features subscribe in `whenStarted`, to refresh what they show. */
export class PushMessages {
  /** Undefined if messages may have been missed. */
  readonly arrivals = new Subject<PushMessage | undefined>();

  dispose(): void {
    this.arrivals.complete();
  }
}
