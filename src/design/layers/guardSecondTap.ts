/** A second tap within this time (ms) after the content under the finger changed was aimed at the old content. */
const guardTime = 500;
const maxDistance = 30;

let last: PointerEvent | undefined;
let guarded: { readonly tap: PointerEvent; readonly until: number } | undefined;

/** Call it when a layer opens or closes, or a submitted form is replaced: the second half of a double tap must not hit what appeared. */
export function guardSecondTap(): void {
  guarded = last && { tap: last, until: performance.now() + guardTime };
}

function isSecondTap({ type, detail, clientX, clientY, timeStamp }: MouseEvent): boolean {
  if (!guarded || timeStamp > guarded.until) return false;
  const { tap } = guarded;
  if (Math.hypot(clientX - tap.clientX, clientY - tap.clientY) > maxDistance) return false;
  // A mouse counts its clicks itself; a click with a count of 0 comes from the keyboard or a screen reader.
  return tap.pointerType === 'mouse' ? detail > 1 : type !== 'click' || detail > 0;
}

function filter(event: MouseEvent): void {
  if (isSecondTap(event)) {
    event.preventDefault();
    event.stopImmediatePropagation();
  }
  if (event.type === 'pointerdown') last = event as PointerEvent;
}

// Before anything on the page hears of it: some controls act on the touch, others on the click, fields take the focus in between.
for (const type of ['pointerdown', 'mousedown', 'click'] as const) globalThis.addEventListener?.(type, filter, { capture: true });
