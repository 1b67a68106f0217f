/**
 * Milliseconds after the content under the finger has changed, in which a second tap was still meant for the old content. Nobody reacts
 * to the new content sooner, but many do soon after.
 */
const guardTime = 300;
/**
 * Milliseconds from a press on "Cancel" to one in the same place that still means it: people who are not sure that it worked repeat it. It
 * would open the sheet again if its button lies there.
 */
const cancelTime = 1000;
/** Longest time from one tap to the next in a row of quick ones, which all mean the same. */
const rowPause = 400;
/** The guard ends this long after the change, however quickly the user goes on tapping: people repeat a tap that has no effect. */
const longestGuard = 600;
const maxDistance = 30;
/** Browsers let a touch this close to a control count as a touch on it. */
const reach = 15;

interface Guard {
  readonly tap: PointerEvent;
  /** Label of a control that people press several times on purpose. */
  readonly repeatable: string | undefined;
  until: number;
  end: number;
}

let last: PointerEvent | undefined;
let guarded: Guard | undefined;
/** Controls on which the present touch began; null is everything else. Undefined after a press of the mouse. */
let touched: readonly (Element | null)[] | undefined;

function guard(repeatable?: string, fromTap = 0): void {
  if (!last) return;
  const present = guarded?.tap === last ? guarded : { tap: last, repeatable, until: 0, end: 0 };
  const shortest = last.timeStamp + fromTap;
  const extend = (): void => {
    present.until = Math.max(present.until, performance.now() + guardTime, shortest);
    present.end = performance.now() + longestGuard;
  };
  guarded = present;
  extend();
  // Slow phones show the change later.
  requestAnimationFrame(extend);
}

/** Call it when a layer or page opens or closes: the second tap of a double tap must not hit the new content. */
export const guardSecondTap = (): void => guard();

/** Call it when the user cancels a sheet. */
export const guardCancel = (): void => guard(undefined, cancelTime);

/** Call it after a step back: two quick ones are intended, but the second tap must not hit anything else. */
export function guardSecondStep(): void {
  const step = labelOf(last?.target);
  if (step) guard(step);
}

/** Call it when the browser could not tell what the finger touched, as in a moving page: what is there in the end counts. */
export const acceptPress = (): void => {
  touched = undefined;
};

function controlOf(target: EventTarget | null | undefined): Element | null {
  const control = target instanceof Element ? target.closest('a, button, input, label, select, summary, textarea') : null;
  return control instanceof HTMLLabelElement ? (control.control ?? control) : control;
}

const labelOf = (target: EventTarget | null | undefined): string | null | undefined => controlOf(target)?.getAttribute('aria-label');

function touchedBy({ target, clientX, clientY }: PointerEvent): readonly (Element | null)[] {
  const control = controlOf(target);
  if (control) return [control];
  const nearby = [
    [-reach, 0],
    [reach, 0],
    [0, -reach],
    [0, reach],
  ] as const;
  return [null, ...nearby.map(([x, y]) => controlOf(document.elementFromPoint(clientX + x, clientY + y)))];
}

/** Each touch ends a guard that is over, so that only its beginning counts, however long it lasts. */
const isGuarded = ({ type, clientX, clientY, timeStamp }: MouseEvent, { tap, until }: Guard): boolean =>
  (type !== 'pointerdown' || timeStamp <= until) && Math.hypot(clientX - tap.clientX, clientY - tap.clientY) <= maxDistance;

function isSecondTap(event: MouseEvent): boolean {
  if (!guarded || !isGuarded(event, guarded)) return false;
  const { tap, repeatable } = guarded;
  // On a moving page, only the click shows whether it is one more step back.
  if (repeatable && !controlOf(event.target)) return false;
  // A mouse counts its clicks; a count of 0 means the keyboard or a screen reader.
  return tap.pointerType === 'mouse' ? event.detail > 1 : event.type !== 'click' || event.detail > 0;
}

function isRefused(event: MouseEvent): boolean {
  if (guarded?.repeatable && labelOf(event.target) === guarded.repeatable) return false;
  if (event.type === 'pointerdown' || !touched) return isSecondTap(event);
  // Browsers send the click of a touch, and the change of focus before it, to what lies under the finger when it is lifted. Clicks
  // without a count come from the keyboard, from a screen reader, or from the label of a field.
  return (event.type !== 'click' || event.detail > 0) && !touched.includes(controlOf(event.target));
}

function filter(event: MouseEvent): void {
  const isWrong = isRefused(event);
  if (isWrong) {
    event.preventDefault();
    event.stopImmediatePropagation();
  }
  if (event.type !== 'pointerdown') return;
  const press = event as PointerEvent;
  last = press;
  // A press elsewhere in between makes the next one deliberate.
  if (guarded && !isGuarded(press, guarded)) guarded = undefined;
  if (guarded && isWrong) guarded.until = Math.max(guarded.until, Math.min(press.timeStamp + rowPause, guarded.end));
  const others = press.isPrimary ? [] : (touched ?? []);
  // Of a refused touch nothing counts, whenever it ends.
  touched = press.pointerType === 'mouse' ? undefined : [...others, ...(isWrong ? [] : touchedBy(press))];
}

// All three, before any other listener: some controls react to the touch, others to the click, and fields take the focus in
// between.
for (const type of ['pointerdown', 'mousedown', 'click'] as const) globalThis.addEventListener?.(type, filter, { capture: true });

/** A held key is one press. Its repetitions would submit a form as often as it fails, or press what has the focus afterwards. */
function skipRepetition(event: KeyboardEvent): void {
  if (!event.repeat || event.key !== 'Enter' || event.target instanceof HTMLTextAreaElement) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}
globalThis.addEventListener?.('keydown', skipRepetition, { capture: true });
