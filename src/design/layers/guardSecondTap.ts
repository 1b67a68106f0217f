/** Milliseconds in which nobody reacts yet to what has just appeared: presses are still meant for what was there before. */
const noticeTime = 300;
/** Longest time from one tap to the next in a row of quick ones, which all mean what the first one pressed. */
const rowPause = 400;
/** Two taps this close together are in the same place. */
const maxDistance = 30;
/** Browsers let a touch this close to a control count as a touch on it. */
const reach = 15;

/** A second tap that has begun before this time does not count. */
let until = 0;
let last: PointerEvent | undefined;
/** Whether the present press is where the one before was. */
let isNear = false;
/** Label of the control that these presses mean. */
let label: string | null | undefined;
/** Whether the present press began on a disabled control: what has enabled it meanwhile, such as a new price, was not seen yet. */
let wasDisabled = false;
/** Controls on which the present touch began; null is everything else. Undefined if any control counts. */
let touched: readonly (Element | null)[] | undefined;

/** Call it for what appears over other content or moves it: it takes no press for a moment. What it covers may take it. */
export function guardNew(element: Element | null | undefined): void {
  element?.animate?.({ pointerEvents: ['none', 'none'] }, noticeTime);
}

/**
 * Call it when a page changes, a layer opens or closes, or controls move: the second tap of a double tap must not hit what is there
 * now.
 */
export function guardSecondTap(): void {
  until = Number.POSITIVE_INFINITY;
  // Slow phones show the change later.
  requestAnimationFrame(() => {
    until &&= performance.now() + noticeTime;
  });
}

/** Call it when the browser could not tell what the finger touched, as in a moving page: what is there in the end counts. */
export const acceptPress = (): void => {
  touched = undefined;
};

function controlOf(target: EventTarget | null): Element | null {
  const control = target instanceof Element ? target.closest('a, button, input, label, select, summary, textarea') : null;
  return control instanceof HTMLLabelElement ? (control.control ?? control) : control;
}

function touchedBy({ clientX, clientY }: PointerEvent, control: Element | null): readonly (Element | null)[] {
  if (control) return [control];
  const nearby = [
    [-reach, 0],
    [reach, 0],
    [0, -reach],
    [0, reach],
  ] as const;
  return [null, ...nearby.map(([x, y]) => controlOf(document.elementFromPoint(clientX + x, clientY + y)))];
}

function begin(press: PointerEvent): void {
  const control = controlOf(press.target);
  isNear = last !== undefined && Math.hypot(press.clientX - last.clientX, press.clientY - last.clientY) <= maxDistance;
  if (!isNear || press.timeStamp > until) {
    // A press elsewhere makes the next one deliberate.
    until = 0;
    // In a moving page there is no control.
    if (control || !isNear) label = control?.getAttribute('aria-label');
  } else until = Math.max(until, press.timeStamp + rowPause);
  last = press;
  wasDisabled = control?.matches(':disabled') ?? false;
  touched = [...(press.isPrimary ? [] : (touched ?? [])), ...touchedBy(press, control)];
}

function isRefused({ type, detail, target }: MouseEvent): boolean {
  // The keyboard, a screen reader, or the label of a field.
  if (type !== 'pointerdown' && detail === 0) return false;
  if (type === 'click' && wasDisabled) return true;
  const control = controlOf(target);
  // Two quick steps back are intended.
  if (isNear && last && last.timeStamp <= until) return !label || (control !== null && control.getAttribute('aria-label') !== label);
  // Browsers send the click of a touch, and the change of focus before it, to what lies under the finger when it is lifted.
  return touched !== undefined && !touched.includes(control);
}

function filter(event: MouseEvent): void {
  if (event.type === 'pointerdown') begin(event as PointerEvent);
  if (!isRefused(event)) return;
  event.preventDefault();
  event.stopImmediatePropagation();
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
