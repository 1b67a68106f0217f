/** Milliseconds between the first touch of a double tap and the end of it. */
const longest = 500;
const farthest = 30;

let last: PointerEvent | undefined;
let guarded: PointerEvent | undefined;

/** To be called whenever a layer comes or goes: the other half of a double tap was meant for what lay there before. */
export function guardSecondTap(): void {
  guarded = last;
}

function isSecondTap({ type, detail, clientX, clientY, timeStamp }: MouseEvent): boolean {
  if (!guarded || timeStamp - guarded.timeStamp > longest) return false;
  if (Math.hypot(clientX - guarded.clientX, clientY - guarded.clientY) > farthest) return false;
  // Mice count their clicks themselves; a click that counts as none comes from the keyboard or a screen reader.
  return guarded.pointerType === 'mouse' ? detail > 1 : type !== 'click' || detail > 0;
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
