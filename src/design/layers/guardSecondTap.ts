/** Milliseconds after the content under the finger has changed, in which a second tap was still meant for the old content. */
const guardTime = 500;
/** The same after a change for which users may have waited, and longest pause between the taps of the impatient. */
const impatience = { guardTime: 700, longestPause: 1100 };
const maxDistance = 30;
/** Browsers let a touch this close to a control count as a touch on it. */
const reach = 15;

let last: PointerEvent | undefined;
let guarded: { readonly tap: PointerEvent; readonly isRepeated: boolean; until: number } | undefined;
/** Controls on which the present touch began; null is everything else. Undefined after a press of the mouse. */
let touched: readonly (Element | null)[] | undefined;

function guard(isRepeated: boolean): void {
  if (!last) return;
  const until = performance.now() + (isRepeated ? impatience.guardTime : guardTime);
  const before = guarded?.tap === last ? guarded : { isRepeated: false, until: 0 };
  guarded = { tap: last, isRepeated: isRepeated || before.isRepeated, until: Math.max(until, before.until) };
}

/** Call it when a layer or page opens: the second tap of a double tap must not hit the new content. */
export const guardSecondTap = (): void => guard(false);

/** Call it when a layer closes or a submitted form is replaced: people press such buttons again and again. */
export const guardRepeatedTaps = (): void => guard(true);

/** Call it when the browser could not tell what the finger touched, as in a moving page: what is there in the end counts. */
export const acceptPress = (): void => {
  touched = undefined;
};

function isSecondTap({ type, detail, clientX, clientY, timeStamp }: MouseEvent): boolean {
  if (!guarded || timeStamp > guarded.until) return false;
  const { tap } = guarded;
  if (Math.hypot(clientX - tap.clientX, clientY - tap.clientY) > maxDistance) return false;
  // A mouse counts its clicks; a count of 0 means the keyboard or a screen reader.
  return tap.pointerType === 'mouse' ? detail > 1 : type !== 'click' || detail > 0;
}

function controlOf(target: EventTarget | null): Element | null {
  const control = target instanceof Element ? target.closest('a, button, input, label, select, summary, textarea') : null;
  return control instanceof HTMLLabelElement ? (control.control ?? control) : control;
}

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

/**
 * Browsers send the click of a touch, and the change of focus before it, to what lies under the finger when it is lifted.
 * That may be something else than what was pressed.
 */
function isElsewhere({ type, detail, target }: MouseEvent): boolean {
  // Clicks without a count come from the keyboard, from a screen reader, or from the label of a field.
  return type !== 'pointerdown' && touched !== undefined && (type !== 'click' || detail > 0) && !touched.includes(controlOf(target));
}

function filter(event: MouseEvent): void {
  const isSecond = isSecondTap(event);
  if (isSecond || isElsewhere(event)) {
    event.preventDefault();
    event.stopImmediatePropagation();
  }
  if (isSecond && guarded?.isRepeated) guarded.until = event.timeStamp + impatience.longestPause;
  if (event.type !== 'pointerdown') return;
  const press = event as PointerEvent;
  last = press;
  // A press elsewhere in between makes the next one deliberate.
  if (!isSecond) guarded = undefined;
  const others = press.isPrimary ? [] : (touched ?? []);
  // Of a refused touch nothing counts, whenever it ends.
  touched = press.pointerType === 'mouse' ? undefined : [...others, ...(isSecond ? [] : touchedBy(press))];
}

// All three, before any other listener: some controls react to the touch, others to the click, and fields take the focus in
// between.
for (const type of ['pointerdown', 'mousedown', 'click'] as const) globalThis.addEventListener?.(type, filter, { capture: true });
