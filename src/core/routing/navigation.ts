import { ServiceKey } from '../container';

/** The ways to move between pages. Locations come from `routes.….location(…)`; an extra stays in memory only. */
export interface Navigation {
  /** Whether the present page was returned to, not opened. */
  readonly isReturn: boolean;
  /** Makes the location the current one: there is no way back to what was shown. */
  reset(location: string, extra?: unknown): void;
  /** Opens the page above the present one; resolves with what it gives back when it closes. */
  push<Result = unknown>(location: string, extra?: unknown): Promise<Result | undefined>;
  /** Puts the page in the place of the present one. */
  replace(location: string, extra?: unknown): void;
  /** Changes the address of the present page, which stays as it is: a reload and the way back find what it shows now. */
  rename(location: string): void;
  /** Closes the present page. With nothing below it, `parent` opens, or the page that it hangs below. */
  pop(result?: unknown, parent?: string): void;
}

export const NavigationKey = new ServiceKey<Navigation>('Navigation');

/** What leads into the app from outside of it. */
interface OutsideLinks {
  /** Shows the page as soon as the client may see it. Anything but a page of this app leads nowhere. */
  readonly open: (link: string) => void;
  /** The message of the phone whose press has opened the app. */
  readonly openedMessage: string | undefined;
}

export const OutsideLinksKey = new ServiceKey<OutsideLinks>('OutsideLinks');
