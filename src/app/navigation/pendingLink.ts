import { Subject } from 'rxjs';
import { routes } from '../../core/routes';
import { type AppNavigation, isPage } from './history';

/** Pages of this app only: one slash at the beginning, and nothing that an address loses when it is read. */
export const isInAppLocation = (location: string): boolean =>
  /^\/(?![/\\])[^\t\r\n]*$/.test(location) && isPage(new URL(location, 'http://app').pathname);

/** Where to go once the app is open: what was asked for while it was locked, or the link of a message. */
export class PendingLink {
  /** Tells that a link has arrived. */
  readonly arrivals = new Subject<void>();
  #location: string | undefined;
  #hasClientLeft = false;

  /** A link from outside the app. */
  set(link: string): void {
    if (!isInAppLocation(link)) return;
    this.#location = link;
    this.arrivals.next();
  }

  /** A page that was asked for too early. */
  keep(location: string): void {
    if (!this.#hasClientLeft && location !== routes.preload.location()) this.#location = location;
  }

  take(): string | undefined {
    const location = this.#location;
    this.#location = undefined;
    return location;
  }

  /** The client's pages still stand in the browser's history: from now on, asking for one leads nobody there later. */
  forget(): void {
    this.#location = undefined;
    this.#hasClientLeft = true;
  }
}

/** An open app shows the page at once. One that is locked or still loads takes the link when it is open. */
export function openArrivals(links: PendingLink, { history, go }: Pick<AppNavigation, 'history' | 'go'>, isOpen: () => boolean): void {
  links.arrivals.subscribe(() => {
    if (!isOpen() || history.location.pathname === routes.preload.location()) return;
    const link = links.take();
    if (link !== undefined) go(link);
  });
}
