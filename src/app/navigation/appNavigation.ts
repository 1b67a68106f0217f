import { createBrowserHistory, type RouterHistory } from '@tanstack/react-router';
import { BehaviorSubject } from 'rxjs';
import type { Navigation } from '../../core/routing/navigation';
import { routeNameAt } from '../../core/routing/routeNameAt';
import { historyIndex, silentHistory } from '../../core/routing/routerInternals';
import { routes } from '../../core/routing/routes';
import { toasts } from '../../design/feedback/toasts';
import { allowBack } from '../../design/layers/backButton';
import type { Place } from './place';

declare module '@tanstack/react-router' {
  interface HistoryState {
    /** Key of the object that the previous page passed in memory. */
    handover?: number;
  }
}

interface Waiting {
  readonly index: number;
  readonly resolve: (result: unknown) => void;
  /** Result of the page. Reported when the page below is visible again, so that its caller can navigate. */
  result?: unknown;
}

/** Pages that open above the current one, which keeps its state. */
const overlays = ['changeLanguage', 'chat'] as const;
type Overlay = (typeof overlays)[number];

interface CoveredOverlay {
  readonly name: Overlay;
  /** History index of the page below it. */
  readonly index: number;
}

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
  /** The page above the one in the address. */
  readonly overlay = new BehaviorSubject<Overlay | undefined>(undefined);
  /** The chat, if the user has left it for another page: it stays hidden with its text until they come back. */
  readonly covered = new BehaviorSubject<CoveredOverlay | undefined>(undefined);
  /** Scroll positions by path. */
  places = new Map<string, Place>();
  readonly #handovers = new Map<number, unknown>();
  /** Starts with the time, because entries of an earlier run are still in the browser's history. */
  #next = Date.now();
  #waiting: Waiting[] = [];
  #isReturn = false;
  #isOpened = false;
  #isMoved = false;
  /** History entries below this index cannot be reached any more. */
  #floor: number;
  /** Paths of the history entries of this run, by index. */
  #paths: (string | undefined)[] = [];
  /** Index to which a tab has led back. */
  #tabIndex: number | undefined;
  /** Indexes of history entries that a previous user has left behind. */
  #foreign = new Set<number>();

  constructor(history: RouterHistory = createBrowserHistory()) {
    this.history = history;
    this.#floor = this.#index;
    this.#paths[this.#index] = history.location.pathname;
    // After a swipe the phone has already animated the page.
    globalThis.window?.addEventListener('popstate', ({ hasUAVisualTransition }) => {
      this.#isMoved = hasUAVisualTransition;
    });
    history.subscribe(({ action }) => {
      this.#isOpened = action.type === 'PUSH';
      this.#isReturn = action.type !== 'PUSH' && action.type !== 'REPLACE';
      this.#paths[this.#index] = history.location.pathname;
      if (!this.#isReturn) this.#foreign.delete(this.#index);
      if (this.#index !== this.#tabIndex) this.#tabIndex = undefined;
      toasts.leavePage(this.#isReturn);
      // A new page must not open below an overlay. A mere change of the address keeps the overlay.
      if (action.type !== 'REPLACE') this.overlay.next(undefined);
      this.#uncover();
      this.#settle(this.#index);
    });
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
    return this.#foreign.has(this.#index);
  }

  /** Animation of the current page. Tabs change without one. */
  get motion(): 'open' | 'return' | undefined {
    if (this.#isOpened) return 'open';
    return this.#isReturn && !this.#isMoved && this.#tabIndex === undefined ? 'return' : undefined;
  }

  reset = (location: string, extra?: unknown): void => {
    this.#closeOverlays();
    this.history.replace(location, this.#keep(extra));
    this.#floor = this.#index;
    this.#settle(this.#floor - 1);
  };

  /**
   * Opens the first page of a tab. If it is below the current page, the app goes back to it: opened again, it would need
   * a step back that changes nothing.
   */
  openTab = (location: string): void => {
    const index = this.#paths.slice(0, this.#index).lastIndexOf(location);
    if (index < 0 || this.overlay.value !== undefined) {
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
    const overlay = overlays.find((name) => routes[name].location() === location);
    if (overlay) {
      if (overlay === this.covered.value?.name) this.covered.next(undefined);
      this.overlay.next(overlay);
      return Promise.resolve(undefined);
    }
    if (this.overlay.value === 'chat') this.covered.next({ name: 'chat', index: this.#index });
    // Users tap twice if a page is slow: it opens once.
    const isUnderWay = extra === undefined && this.history.location.href === location;
    const index = this.#index + (isUnderWay ? 0 : 1);
    const result = new Promise<Result | undefined>((resolve) => {
      this.#waiting.push({ index, resolve: resolve as Waiting['resolve'] });
    });
    if (!isUnderWay) this.history.push(location, this.#keep(extra));
    // At once: an external page that closes removes its entries from the history, unless another page was opened.
    this.history.flush();
    this.overlay.next(undefined);
    return result;
  };

  replace = (location: string, extra?: unknown): void => {
    this.history.replace(location, this.#keep(extra));
  };

  rename = (location: string): void => {
    // The router would open the page again.
    silentHistory.replace(window.history.state, location);
    this.#paths[this.#index] = location.replace(/\?.*/, '');
  };

  pop = (result?: unknown, parent = parentOf(this.history.location.pathname)): void => {
    if (this.overlay.value !== undefined) {
      this.overlay.next(undefined);
      return;
    }
    const index = this.#index;
    if (index <= this.#floor) {
      this.reset(parent);
      return;
    }
    for (const each of this.#waiting) if (each.index === index) each.result = result;
    // An external page has added so many entries that the browser has dropped those of the app.
    if (globalThis.window?.navigation?.canGoBack === false) {
      this.reset(parent);
      return;
    }
    allowBack();
    stepBack(this.history);
  };

  /** The object passed to a page; undefined after a reload. */
  handover(state: { readonly handover?: number | undefined }): unknown {
    return state.handover === undefined ? undefined : this.#handovers.get(state.handover);
  }

  /** Clears everything that belongs to the user: passed objects, scroll positions and overlays. */
  forget(): void {
    this.#handovers.clear();
    this.#closeOverlays();
    // Replaced instead of cleared: the page that is still open writes into the old map.
    this.places = new Map();
    // The entries themselves cannot be removed. The current page is left by its guards.
    this.#foreign = new Set(Array.from({ length: this.#index }, (_, index) => index));
    // A tab of the next user must not lead back to them.
    this.#paths = [];
    this.#settle(-1);
  }

  #closeOverlays(): void {
    this.overlay.next(undefined);
    this.covered.next(undefined);
  }

  /** Shows the covered overlay again above its page. */
  #uncover(): void {
    const { value } = this.covered;
    if (!value || !this.#isReturn || this.#index > value.index) return;
    if (this.#index === value.index) this.overlay.next(value.name);
    this.covered.next(undefined);
  }

  get #index(): number {
    return historyIndex(this.history.location.state) ?? 0;
  }

  #keep(extra: unknown): { handover?: number } {
    if (extra === undefined) return {};
    const handover = this.#next++;
    this.#handovers.set(handover, extra);
    return { handover };
  }

  /** Resolves the callers of pages above this index, which were closed, possibly by the browser's back button. */
  #settle(index: number): void {
    if (!this.#waiting.some((each) => each.index > index)) return;
    const gone = this.#waiting.filter((each) => each.index > index);
    this.#waiting = this.#waiting.filter((each) => each.index <= index);
    for (const each of gone) each.resolve(each.result);
  }
}
