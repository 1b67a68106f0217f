import { ServiceKey } from '../container';

/** Moves between pages. Locations come from `routes.….location(…)`; an `extra` stays in memory only. */
export interface Navigation {
  /** Path of the current page. */
  readonly path: string;
  /** Whether the user came back to the current page. */
  readonly isReturn: boolean;
  /** The current page was opened on top of another one, not returned to, reloaded or unlocked. */
  readonly isOpened: boolean;
  /** Opens a page without a way back to the previous ones. */
  reset(location: string, extra?: unknown): void;
  /** Opens the first page of a tab, or goes back to it if it is below the current page. */
  openTab(location: string): void;
  /** Opens a page in place of all others. The phone's back button then leaves the app instead of returning to forms that are done. */
  restart(location: string): void;
  /** Opens a page on top of the current one. Resolves with its result when it closes. */
  push<Result = unknown>(location: string, extra?: unknown): Promise<Result | undefined>;
  /** Replaces the current page. */
  replace(location: string, extra?: unknown): void;
  /**
   * Changes the address of the current page without opening it again, so that a reload and going back restore what it shows
   * now.
   */
  rename(location: string): void;
  /** Closes the current page. Without one below it, `parent` opens, or else its parent by address. */
  pop(result?: unknown, parent?: string): void;
}

export const NavigationKey = new ServiceKey<Navigation>('Navigation');

/** Links that reach the app from outside. */
interface OutsideLinks {
  /** Opens the page as soon as the user may see it. Links that do not lead to a page of this app are ignored. */
  readonly open: (link: string) => void;
  /** Id of the notification that opened the app. */
  readonly openedMessage: string | undefined;
}

export const OutsideLinksKey = new ServiceKey<OutsideLinks>('OutsideLinks');
