import { createBrowserHistory, type RouterHistory } from '@tanstack/react-router';
import type { Navigation } from '../../core/routing/navigation';
import { routeNameAt } from '../../core/routing/routeNameAt';
import { historyIndex, silentHistory } from '../../core/routing/routerInternals';
import { routes } from '../../core/routing/routes';
import { toasts } from '../../design/feedback/toasts';
import { drafts } from '../../design/form/drafts';
import { allowBack } from '../../design/layers/backButton';
import { Overlays } from './overlays';
import type { Place } from './place';

declare module '@tanstack/react-router' {
  interface HistoryState {
    /** Key of the object that the previous page passed in memory. */
    handover?: number;
  }
}

/** What the app knows of an entry of the browser's history. */
interface Entry {
  path?: string;
  /** A previous user has left it behind. */
  isForeign?: boolean;
  /** Wait for the result of the page. */
  callers: ((result: unknown) => void)[];
  /** Reported when the page below is visible again, so that the callers can navigate. */
  result?: unknown;
}

/** Browsers keep at least 50 entries; a step beyond the first one would do nothing. */
const maxSteps = 45;

export const isPage = (path: string): boolean => routeNameAt(path) !== undefined;

const accounts = routes.tradingAccounts.location();
const profile = routes.profileDetails.location();

/** Parent pages that do not follow from the address, by its first part. */
const below: Readonly<Record<string, string>> = {
  [profile]: accounts,
  [routes.interest.location()]: accounts,
  [routes.userVerificationSuccess.location()]: accounts,
  '/change-password': profile,
  [routes.accessCodeConfirmation.template]: profile,
  [routes.accessCodeSetup.template]: profile,
  [routes.accessCodeSetupSuccess.template]: profile,
};

/** Parent page by address: without the last parts. */
export function parentOf(path: string): string {
  for (let cut = path.replace(/\/[^/]*$/, ''); cut; cut = cut.replace(/\/[^/]*$/, '')) if (isPage(cut)) return cut;
  return below[path.replace(/(.)\/.*/, '$1')] ?? routes.preload.location();
}

/** `history.back()` would stop at entries that external pages have left behind; the Navigation API skips them. */
function stepBack(history: RouterHistory): void {
  const steps = globalThis.window?.navigation;
  if (!steps) {
    history.back();
    return;
  }
  const { committed, finished } = steps.back();
  for (const end of [committed, finished]) end?.catch(() => undefined);
}

/** Navigates with the browser's history. Objects passed between pages stay in memory. */
export class AppNavigation implements Navigation {
  readonly history: RouterHistory;
  readonly overlays = new Overlays();
  /** How often a page was opened anew in its own place. */
  renewals = 0;
  /** Scroll positions by path. */
  places = new Map<string, Place>();
  readonly #handovers = new Map<number, unknown>();
  /** Starts with the time, because entries of an earlier run are still in the browser's history. */
  #next = Date.now();
  #isReturn = false;
  #isOpened = false;
  #isMoved = false;
  /** The app does not go back to history entries below this index. */
  #floor: number;
  /** By index; sparse, because earlier runs have entries too. */
  #entries: Entry[] = [];
  /** Opens in place of the first page, as soon as that is reached. */
  #first: string | undefined;
  /** Index to which a tab has led back. */
  #tabIndex: number | undefined;

  constructor(history: RouterHistory = createBrowserHistory()) {
    this.history = history;
    this.#floor = this.#index;
    this.#entry().path = history.location.pathname;
    // After a swipe the phone has already animated the page.
    globalThis.window?.addEventListener('popstate', ({ hasUAVisualTransition }) => {
      this.#isMoved = hasUAVisualTransition;
    });
    history.subscribe(({ action }) => {
      const first = this.#first;
      if (first !== undefined) {
        this.#first = undefined;
        this.reset(first);
        return;
      }
      this.#isOpened = action.type === 'PUSH';
      this.#isReturn = action.type !== 'PUSH' && action.type !== 'REPLACE';
      // The phone's back button has led further: there, the app's own does so, too.
      if (this.#index < this.#floor) this.#floor = 0;
      const entry = this.#entry();
      entry.path = history.location.pathname;
      if (!this.#isReturn) entry.isForeign = false;
      // Opened again, a page starts anew. Only a reload and the way back restore what was typed.
      if (this.#isOpened) drafts.clearPage(entry.path);
      if (this.#index !== this.#tabIndex) this.#tabIndex = undefined;
      toasts.leavePage(this.#isReturn);
      // A new page must not open below an overlay. A mere change of the address keeps the overlay.
      if (action.type !== 'REPLACE') this.overlays.leave();
      if (this.#isReturn) this.overlays.returnTo(this.#index);
      this.#settle(this.#index);
    });
  }

  get path(): string {
    return this.history.location.pathname;
  }

  get isReturn(): boolean {
    return this.#isReturn;
  }

  /** The page was opened on top of another one, so it starts at its top. */
  get isOpened(): boolean {
    return this.#isOpened;
  }

  /** The user went back to a page that a previous user had opened. */
  get isForeign(): boolean {
    return this.#entry().isForeign === true;
  }

  /** Animation of the current page. Tabs change without one. */
  get motion(): 'open' | 'return' | undefined {
    if (this.#isOpened) return 'open';
    return this.#isReturn && !this.#isMoved && this.#tabIndex === undefined ? 'return' : undefined;
  }

  reset = (location: string, extra?: unknown): void => {
    this.overlays.closeAll();
    this.history.replace(location, this.#keep(extra));
    this.#floor = this.#index;
    this.#settle(this.#floor - 1);
  };

  restart = (location: string): void => {
    const steps = this.#index;
    if (steps === 0 || steps > maxSteps) {
      this.reset(location);
      return;
    }
    this.#first = location;
    allowBack();
    this.history.go(-steps);
  };

  /**
   * Opens the first page of a tab. If it is below the current page, the app goes back to it: opened again, it would need
   * a step back that changes nothing.
   */
  openTab = (location: string): void => {
    const index = this.#entries.findLastIndex((entry, at) => at < this.#index && entry?.path === location);
    if (index < 0 || this.overlays.isOpen) {
      this.reset(location);
      return;
    }
    const steps = this.#index - index;
    this.#floor = index;
    this.#tabIndex = index;
    allowBack();
    if (steps === 1) stepBack(this.history);
    else this.history.go(-steps);
  };

  push = <Result>(location: string, extra?: unknown): Promise<Result | undefined> => {
    if (this.overlays.open(location, extra)) return Promise.resolve(undefined);
    this.overlays.cover(this.#index);
    // Users tap twice if a page is slow: it opens once.
    const isUnderWay = extra === undefined && this.history.location.href === location;
    const index = this.#index + (isUnderWay ? 0 : 1);
    const result = new Promise<Result | undefined>((resolve) => {
      this.#entry(index).callers.push(resolve as (result: unknown) => void);
    });
    if (!isUnderWay) this.history.push(location, this.#keep(extra));
    // At once: an external page that closes removes its entries from the history, unless another page was opened.
    this.history.flush();
    this.overlays.leave();
    return result;
  };

  replace = (location: string, extra?: unknown): void => {
    this.history.replace(location, this.#keep(extra));
  };

  /** Opens the current page anew in its own place: otherwise Back would only show the same page again. */
  renew = (location: string): void => {
    this.overlays.cover(this.#index);
    this.overlays.leave();
    this.history.replace(location);
    this.renewals++;
    this.#isOpened = true;
    drafts.clearPage(this.path);
  };

  rename = (location: string): void => {
    // The router would open the page again.
    silentHistory.replace(window.history.state, location);
    this.#entry().path = location.replace(/\?.*/, '');
  };

  pop = (result?: unknown, parent = parentOf(this.history.location.pathname)): void => {
    if (this.overlays.isOpen) {
      this.overlays.close();
      return;
    }
    const index = this.#index;
    if (index <= this.#floor) {
      this.reset(parent);
      return;
    }
    this.#entry(index).result = result;
    // An external page has added so many entries that the browser has dropped those of the app.
    if (globalThis.window?.navigation?.canGoBack === false) {
      this.reset(parent);
      return;
    }
    allowBack();
    stepBack(this.history);
  };

  /**
   * A guard opens another page instead of the current one. If the user has just left that page with Back, the app goes one step
   * further: otherwise the press would seem to do nothing.
   */
  giveWay(location: string): void {
    const isUnchanged = this.#entries[this.#index + 1]?.path === location.replace(/\?.*/, '');
    if (this.#isReturn && isUnchanged && this.#index > 0) stepBack(this.history);
  }

  /** The object passed to a page; undefined after a reload. */
  handover(state: { readonly handover?: number | undefined }): unknown {
    return state.handover === undefined ? undefined : this.#handovers.get(state.handover);
  }

  /** Clears everything that belongs to the user: passed objects, scroll positions and overlays. */
  forget(): void {
    this.#handovers.clear();
    this.overlays.closeAll();
    // Replaced instead of cleared: the page that is still open writes into the old map.
    this.places = new Map();
    this.#settle(-1);
    // The browser keeps its entries. The current page is left by its guards. A tab of the next user must not lead back to them.
    this.#entries = Array.from({ length: this.#index }, () => ({ isForeign: true, callers: [] }));
  }

  get #index(): number {
    return historyIndex(this.history.location.state) ?? 0;
  }

  #entry(index = this.#index): Entry {
    this.#entries[index] ??= { callers: [] };
    return this.#entries[index];
  }

  #keep(extra: unknown): { handover?: number } {
    if (extra === undefined) return {};
    const handover = this.#next++;
    this.#handovers.set(handover, extra);
    return { handover };
  }

  /** Resolves the callers of pages above this index, which were closed, possibly by the browser's back button. */
  #settle(index: number): void {
    for (const entry of this.#entries.slice(index + 1)) {
      if (!entry) continue;
      const { callers, result } = entry;
      entry.callers = [];
      entry.result = undefined;
      for (const resolve of callers) resolve(result);
    }
  }
}
