import { createBrowserHistory, type RouterHistory } from '@tanstack/react-router';
import { BehaviorSubject } from 'rxjs';
import type { Navigation } from '../../core/routing/navigation';
import { historyIndex, silentHistory } from '../../core/routing/routerInternals';
import { routes } from '../../core/routing/routes';
import { allowBack } from '../../design/layers/backButton';
import type { Place } from './place';

declare module '@tanstack/react-router' {
  interface HistoryState {
    /** Number under which memory keeps what the page before handed over. */
    handover?: number;
  }
}

interface Waiting {
  readonly index: number;
  readonly resolve: (result: unknown) => void;
  /** What the page gives back; told when the one below is the present page again, so that this may lead on from there. */
  result?: unknown;
}

/** Pages that open over the present one and leave it as it is, with all that was typed. */
const overlays = ['changeLanguage', 'chat'] as const;
type Overlay = (typeof overlays)[number];

const patterns = Object.values(routes).map(({ template }) => new RegExp(`^${template.replace(/:\w+/g, '[^/]+')}$`));
export const isPage = (path: string): boolean => patterns.some((pattern) => pattern.test(path));

const accounts = routes.tradingAccounts.location();
const profile = routes.profileDetails.location();

/** Pages of the profile whose addresses do not tell it, by the first part of these. */
const below: Readonly<Record<string, string>> = {
  [profile]: accounts,
  [routes.interest.location()]: accounts,
  [routes.userVerificationSuccess.location()]: accounts,
  '/change-password': profile,
  [routes.accessCodeConfirmation.template]: profile,
  [routes.accessCodeSetup.template]: profile,
  [routes.accessCodeSetupSuccess.template]: profile,
};

/** The page that a page hangs below: its address without the last parts. */
export function parentOf(path: string): string {
  for (let cut = path.replace(/\/[^/]*$/, ''); cut; cut = cut.replace(/\/[^/]*$/, '')) if (isPage(cut)) return cut;
  return below[path.replace(/(.)\/.*/, '$1')] ?? routes.preload.location();
}

/** Pages of the web leave steps of their own in the browser's history when their frame is gone: these lead nowhere and are passed over. */
function stepBack(history: RouterHistory): void {
  const steps = globalThis.window?.navigation;
  if (!steps) {
    history.back();
    return;
  }
  const { committed, finished } = steps.back();
  for (const end of [committed, finished]) end?.catch(() => undefined);
}

/** Moves between pages over the browser's history. What pages hand to each other never enters the history itself. */
export class AppNavigation implements Navigation {
  readonly history: RouterHistory;
  /** The page that lies over the one of the address. */
  readonly overlay = new BehaviorSubject<Overlay | undefined>(undefined);
  /** Where each page was left, by its path. */
  places = new Map<string, Place>();
  readonly #handovers = new Map<number, unknown>();
  /** Numbers of an earlier run still stand in the browser's history: they must not meet new ones. */
  #next = Date.now();
  #waiting: Waiting[] = [];
  #isReturn = false;
  #isOpened = false;
  #isMoved = false;
  /** Pages below this index were left for good. */
  #floor: number;

  constructor(history: RouterHistory = createBrowserHistory()) {
    this.history = history;
    this.#floor = this.#index;
    // Phones move the page themselves when it is swiped back.
    globalThis.window?.addEventListener('popstate', ({ hasUAVisualTransition }) => {
      this.#isMoved = hasUAVisualTransition;
    });
    history.subscribe(({ action }) => {
      this.#isOpened = action.type === 'PUSH';
      this.#isReturn = action.type !== 'PUSH' && action.type !== 'REPLACE';
      // No page opens out of sight; one that only takes another address leaves what lies over it.
      if (action.type !== 'REPLACE') this.overlay.next(undefined);
      this.#settle(this.#index);
    });
  }

  get isReturn(): boolean {
    return this.#isReturn;
  }

  /** Whether the present page was opened above another one: it begins at its top. */
  get isOpened(): boolean {
    return this.#isOpened;
  }

  /** How the present page comes into view; the tabs change at once. */
  get motion(): 'open' | 'return' | undefined {
    if (this.#isOpened) return 'open';
    return this.#isReturn && !this.#isMoved ? 'return' : undefined;
  }

  reset = (location: string, extra?: unknown): void => {
    this.overlay.next(undefined);
    this.history.replace(location, this.#keep(extra));
    this.#floor = this.#index;
    this.#settle(this.#floor - 1);
  };

  push = <Result>(location: string, extra?: unknown): Promise<Result | undefined> => {
    const overlay = overlays.find((name) => routes[name].location() === location);
    if (overlay) {
      this.overlay.next(overlay);
      return Promise.resolve(undefined);
    }
    this.overlay.next(undefined);
    // A slow page is tapped for twice: it opens once, and one step leads back.
    const isUnderWay = extra === undefined && this.history.location.href === location;
    const index = this.#index + (isUnderWay ? 0 : 1);
    const result = new Promise<Result | undefined>((resolve) => {
      this.#waiting.push({ index, resolve: resolve as Waiting['resolve'] });
    });
    if (!isUnderWay) this.history.push(location, this.#keep(extra));
    return result;
  };

  replace = (location: string, extra?: unknown): void => {
    this.history.replace(location, this.#keep(extra));
  };

  rename = (location: string): void => {
    // The router would open the page again.
    silentHistory.replace(window.history.state, location);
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
    allowBack();
    stepBack(this.history);
  };

  /** What was handed to the page of this history entry; nothing after a reload. */
  handover(state: { readonly handover?: number | undefined }): unknown {
    return state.handover === undefined ? undefined : this.#handovers.get(state.handover);
  }

  /** Drops everything that pages have handed over, where they were left, and what lies over them: it belongs to the client who signs out. */
  forget(): void {
    this.#handovers.clear();
    this.overlay.next(undefined);
    // The page that is still open writes into the old one.
    this.places = new Map();
    this.#settle(-1);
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

  /** Pages above this index are gone, by the browser's own back button too: nobody waits for them any more. */
  #settle(index: number): void {
    if (!this.#waiting.some((each) => each.index > index)) return;
    const gone = this.#waiting.filter((each) => each.index > index);
    this.#waiting = this.#waiting.filter((each) => each.index <= index);
    for (const each of gone) each.resolve(each.result);
  }
}
