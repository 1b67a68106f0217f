import { Subject } from 'rxjs';
import { isWebAddress } from '../../core/routing/isWebAddress';
import { routes } from '../../core/routing/routes';
import { urlOf } from '../../core/routing/urlOf';
import { type AppNavigation, isPage } from './appNavigation';

const webPages = /^\/browser\/([^/]+)$/;

/** Pages of this app only: one slash at the beginning, and nothing that an address loses when it is read. Of the others only the web's. */
export function isInAppLocation(location: string): boolean {
  const pathname = /^\/(?![/\\])[^\t\r\n]*$/.test(location) ? urlOf(location, 'http://app')?.pathname : undefined;
  if (pathname === undefined) return false;
  const address = webPages.exec(pathname)?.[1];
  return isPage(pathname) && (address === undefined || isWebAddress(readPart(address)));
}

function readPart(part: string): string {
  try {
    return decodeURIComponent(part);
  } catch {
    return '';
  }
}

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

/** An open app shows the page at once, and a step back leads to what the client was doing. One that is locked or still loads takes the link when it is open. */
export function openArrivals(links: PendingLink, { history, push }: Pick<AppNavigation, 'history' | 'push'>, isOpen: () => boolean): void {
  links.arrivals.subscribe(() => {
    if (!isOpen() || history.location.pathname === routes.preload.location()) return;
    const link = links.take();
    if (link !== undefined) void push(link);
  });
}
