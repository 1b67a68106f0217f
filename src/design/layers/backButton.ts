import { historyIndex, silentHistory } from '../../core/routing/routerInternals';
import { guardSecondTap } from './guardSecondTap';

type Close = () => void;

interface Layer {
  readonly close: Close;
  /** The entry of the browser's history that it lies over. */
  readonly place: number;
}

/** What lies over the page, the topmost last. */
const layers: Layer[] = [];
let afterReturn: Close | undefined;
/** The place of the layer that the last step back was about: the page comes back to it. */
let returnsTo: number | undefined;
let isBackByCode = false;
let hasFloor = false;

const isFloor = (): boolean => (history.state as { isFloor?: boolean } | null)?.isFloor === true;

/** Older browsers do not number their entries, but the router does. */
export const placeNow = (): number => window.navigation?.currentEntry?.index ?? historyIndex(history.state) ?? 0;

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

/** The router never hears of a step back that only closed a layer: this listener hears of it first and keeps it. */
function onPop(event: PopStateEvent): void {
  const layer = layers.at(-1);
  // A step forward leads to another page, and the layer goes with the one below it.
  const isForward = layer !== undefined && placeNow() > layer.place;
  const isReturn = placeNow() === returnsTo && !isFloor();
  returnsTo = undefined;
  if (isReturn && !afterReturn) {
    // On a slow phone the layer was closed meanwhile: this is no press of the button.
    event.stopImmediatePropagation();
    return;
  }
  if (afterReturn) {
    event.stopImmediatePropagation();
    afterReturn();
  } else if (layer && !isForward && !isBackByCode) {
    event.stopImmediatePropagation();
    comeBack(layer);
  } else if (isFloor()) {
    event.stopImmediatePropagation();
    // The same step goes on, with all that it may do.
    history.back();
    return;
  }
  isBackByCode = false;
}

// Before the router's own listener, whichever came first.
globalThis.addEventListener?.('popstate', onPop, { capture: true });

/** Whether a step back stays in this document, where it can be caught. */
function canComeBack(): boolean {
  const { navigation } = window;
  if (!navigation) return hasFloor;
  return navigation.entries()[(navigation.currentEntry?.index ?? 0) - 1]?.sameDocument === true;
}

/** On the first page there is nothing to go back to, and the button would leave the app: a copy of the page goes below. */
function layFloor(): void {
  const state = history.state as object | null;
  silentHistory.replace({ ...state, isFloor: true });
  silentHistory.push(state);
  hasFloor = true;
}

/** While the layer is open, the back button of browser or phone closes it in place of leaving the page. */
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

/** Called before code goes back in the history itself: then the page is meant, whatever lies over it. */
export function allowBack(): void {
  isBackByCode = layers.length > 0;
}
