/** Milliseconds after the content under the finger has changed, in which a second tap was still meant for the old content. */
const guardTime = 500;
/** Longest pause (ms) between the taps of somebody who presses a submit button again and again. */
const longestPause = 800;
const maxDistance = 30;

let last: PointerEvent | undefined;
let guarded: { readonly tap: PointerEvent; until: number } | undefined;

/**
 * Call it when a layer opens or closes, or when a submitted form is replaced: the second tap of a double tap must not hit
 * the new content.
 */
export function guardSecondTap(): void {
  guarded = last && { tap: last, until: performance.now() + guardTime };
}

function isSecondTap({ type, detail, clientX, clientY, timeStamp }: MouseEvent): boolean {
  if (!guarded || timeStamp > guarded.until) return false;
  const { tap } = guarded;
  if (Math.hypot(clientX - tap.clientX, clientY - tap.clientY) > maxDistance) return false;
  // A mouse counts its clicks; a count of 0 means the keyboard or a screen reader.
  return tap.pointerType === 'mouse' ? detail > 1 : type !== 'click' || detail > 0;
}

function filter(event: MouseEvent): void {
  if (isSecondTap(event)) {
    event.preventDefault();
    event.stopImmediatePropagation();
    const isSubmit = guarded?.tap.target instanceof Element && guarded.tap.target.closest('[type=submit]') !== null;
    if (guarded && isSubmit) guarded.until = event.timeStamp + longestPause;
  }
  if (event.type === 'pointerdown') last = event as PointerEvent;
}

// All three, before any other listener: some controls react to the touch, others to the click, and fields take the focus in
// between.
for (const type of ['pointerdown', 'mousedown', 'click'] as const) globalThis.addEventListener?.(type, filter, { capture: true });
