import { historyIndex, silentHistory } from '../../core/routing/routerInternals';
import { guardSecondTap } from './guardSecondTap';

type Close = () => void;

interface Layer {
  readonly close: Close;
  /** Index of the history entry that it covers. */
  readonly place: number;
}

/** Open layers, the topmost last. */
const layers: Layer[] = [];
let afterReturn: Close | undefined;
/** Index of the layer for which the last step back was undone: the browser returns to it. */
let returnsTo: number | undefined;
let isBackByCode = false;
let onSilentReturn: (() => void) | undefined;

/** Marks entries that the app adds beside that of a page. The user passes them without a stop. */
interface FloorState {
  readonly isFloor?: boolean;
  /** Above the page, not below it. */
  readonly isAbove?: boolean;
}

/**
 * Index of a history entry. Older browsers do not expose it, but the router stores that of each page: there the entries
 * beside a page count as half a step.
 */
function placeNow(state: unknown = globalThis.history?.state): number {
  const { isFloor, isAbove } = (state ?? {}) as FloorState;
  return globalThis.window?.navigation?.currentEntry?.index ?? (historyIndex(state) ?? 0) + (isAbove ? 0.5 : isFloor ? -0.5 : 0);
}

/** Place of the first entry of the app, for browsers that do not tell. Going back from there leaves it. */
let first = 0;

function comeBack({ close, place }: Layer): void {
  const finish = (): void => {
    clearTimeout(timer);
    afterReturn = undefined;
    close();
  };
  const timer = setTimeout(finish, 300);
  afterReturn = finish;
  returnsTo = place;
  history.forward();
}

/** Runs before the router's listener and stops the event if it only closed a layer. */
function onPop(event: PopStateEvent): void {
  if (onSilentReturn) {
    event.stopImmediatePropagation();
    onSilentReturn();
    return;
  }
  // `history.state` is stale in some browsers after a frame has added entries.
  const isFloor = (event.state as FloorState | null)?.isFloor === true;
  const place = placeNow(event.state);
  const layer = layers.at(-1);
  // Going forward opens another page, which removes the layer together with the page below. Arriving at the layer's own entry,
  // the user has left a page opened from there, so quickly that it had not replaced this one yet.
  const isBelow = layer !== undefined && (place < layer.place || isFloor);
  const isReturn = place === returnsTo;
  returnsTo = undefined;
  if (afterReturn) {
    event.stopImmediatePropagation();
    // The layer may go back itself when it closes, which causes the next event.
    afterReturn();
  } else if (isReturn) {
    // The layer has closed in the meantime, on a slow phone: this event is the return, not a press of the back button.
    event.stopImmediatePropagation();
  } else if (layer && isBelow && !isBackByCode) {
    event.stopImmediatePropagation();
    comeBack(layer);
  } else if (isFloor) {
    event.stopImmediatePropagation();
    // The user's step back continues from here.
    history.back();
  } else {
    isBackByCode = false;
  }
}

// Registered with `capture`, so that it always runs before the router's listener.
globalThis.addEventListener?.('popstate', onPop, { capture: true });

/** Whether going back stays in this document, where the app can undo it. */
function canComeBack(): boolean {
  const { navigation } = window;
  if (!navigation) return placeNow() > first;
  return navigation.entries()[(navigation.currentEntry?.index ?? 0) - 1]?.sameDocument === true;
}

/** On the first page, going back would leave the app: a copy of the entry is added, so that there is one to return to. */
function layFloor(): void {
  const state = { ...history.state, isFloor: undefined };
  silentHistory.replace({ ...state, isFloor: true } satisfies FloorState);
  first = placeNow();
  silentHistory.push(state);
}

/** Adds an entry above that of the page, to hear the back button there. */
export function addEntryAbove(state: object | null): void {
  silentHistory.push({ ...state, isFloor: true, isAbove: true } satisfies FloorState);
}

/** While the layer is open, the back button closes it instead of leaving the page. */
export function closeOnBack(close: Close): () => void {
  if (!canComeBack()) layFloor();
  const layer = { close, place: placeNow() };
  layers.push(layer);
  guardSecondTap();
  return () => {
    const index = layers.indexOf(layer);
    if (index >= 0) layers.splice(index, 1);
    guardSecondTap();
  };
}

/** Call it before code goes back in the history: that is meant for the page, not for a layer over it. */
export function allowBack(): void {
  isBackByCode = layers.length > 0;
}

/** Runs a return to an earlier entry of the current page. Neither layers nor the router notice. */
export function returnSilently(goBack: () => void): Promise<void> {
  return new Promise((resolve) => {
    const finish = (): void => {
      clearTimeout(timer);
      onSilentReturn = undefined;
      resolve();
    };
    const timer = setTimeout(finish, 1000);
    onSilentReturn = finish;
    goBack();
  });
}

/**
 * Call it before the router starts. What was open above the page is gone after a reload: from its entry, the first step back would
 * change nothing.
 */
export async function leaveEntryAbove(): Promise<void> {
  if ((history.state as FloorState | null)?.isAbove) await returnSilently(() => history.back());
}
