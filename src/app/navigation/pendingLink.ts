import { Subject } from 'rxjs';
import { isWebAddress } from '../../core/routing/isWebAddress';
import { routeNameAt } from '../../core/routing/routeNameAt';
import { type RouteName, routes } from '../../core/routing/routes';
import { urlOf } from '../../core/routing/urlOf';
import { type AppNavigation, isPage } from './appNavigation';

const webPages = /^\/browser\/([^/]+)$/;

/**
 * Accepts only pages of this app: a single leading slash, and no characters that URL parsing removes. For the browser page,
 * only http(s) addresses.
 */
export function isInAppLocation(location: string): boolean {
  const pathname = /^\/(?![/\\])[^\t\r\n]*$/.test(location) ? urlOf(location, 'http://app')?.pathname : undefined;
  if (pathname === undefined) return false;
  const address = webPages.exec(pathname)?.[1];
  return isPage(pathname) && (address === undefined || isWebAddress(readPart(address)));
}

/** The account that a location names. */
export function accountIn(location: string): string | undefined {
  const path = location.replace(/[?#].*/, '');
  const name = routeNameAt(path);
  const index = name ? routes[name].template.split('/').indexOf(':accountId') : -1;
  return index < 0 ? undefined : readPart(path.split('/')[index] ?? '');
}

function readPart(part: string): string {
  try {
    return decodeURIComponent(part);
  } catch {
    return '';
  }
}

/** The page to open after the start: requested while the app was locked, or linked in a message. */
export class PendingLink {
  /** Emits for every new link. */
  readonly arrivals = new Subject<void>();
  /** Whether the user's accounts are loaded. Pages that opened earlier would show a balance of $0. */
  isStartOver = false;
  #location: string | undefined;
  #hasUserLeft = false;

  set(link: string): void {
    if (!isInAppLocation(link)) return;
    this.#location = link;
    this.arrivals.next();
  }

  /** A page that was requested before the sign-in. */
  keep(location: string): void {
    if (!this.#hasUserLeft && location !== routes.preload.location()) this.#location = location;
  }

  get location(): string | undefined {
    return this.#location;
  }

  take(): string | undefined {
    const location = this.#location;
    this.#location = undefined;
    return location;
  }

  /** The browser's history still contains pages of the previous user: from now on they are not remembered. */
  forget(): void {
    this.#location = undefined;
    this.isStartOver = false;
    this.#hasUserLeft = true;
  }
}

/** `later`: the app is locked or still loading, and opens the link itself. */
type LinkAccess = 'now' | 'afterSignIn' | 'later';

/** Pages that lead on by themselves, and then open the link. */
const starting: ReadonlySet<string> = new Set([routes.preload.location(), routes.accessCode.location()]);

/** The user may have gone on to another tab or card of these pages: a link to the open one starts it anew. */
const renewed: ReadonlySet<RouteName | undefined> = new Set(['portfolio', 'insights', 'tradingAccounts']);

/** Opens a link that arrives while the app runs, on top of the current page. */
export function openArrivals(
  links: PendingLink,
  { history, push, renew }: Pick<AppNavigation, 'history' | 'push' | 'renew'>,
  accessTo: (link: string) => LinkAccess,
): void {
  links.arrivals.subscribe(() => {
    const { location: link } = links;
    const { pathname } = history.location;
    if (link === undefined || starting.has(pathname)) return;
    const access = accessTo(link);
    if (access === 'now') {
      links.take();
      if (link.replace(/\?.*/, '') === pathname && renewed.has(routeNameAt(pathname))) renew(link);
      else void push(link);
    }
    // Users who are signing in already go on with it.
    if (access === 'afterSignIn' && pathname === routes.start.location()) void push(routes.login.location());
  });
}
