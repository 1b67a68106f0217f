import { Subject } from 'rxjs';
import { routes } from '../core/routes';

/** In-app addresses only: one slash at the beginning, no other origin. */
export const isInAppLocation = (location: string): boolean =>
  /^\/(?![/\\])/.test(location) && new URL(location, 'http://app').host === 'app';

/** Where to go once the app is open: what was asked for while it was locked, or the link of a message. */
export class PendingLink {
  /** Tells that a link has arrived. */
  readonly arrivals = new Subject<void>();
  #location: string | undefined;

  /** A link from outside the app. */
  set(link: string): void {
    if (!isInAppLocation(link)) return;
    this.#location = link;
    this.arrivals.next();
  }

  /** A page that was asked for too early. */
  keep(location: string): void {
    if (location !== routes.preload.location()) this.#location = location;
  }

  take(): string | undefined {
    const location = this.#location;
    this.#location = undefined;
    return location;
  }
}
