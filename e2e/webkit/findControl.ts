/**
 * Runs in the page. Returns the control with this name, or with one that matches this pattern, when users can press it: in
 * the topmost layer, visible, enabled and not moving.
 */
export async function findControl(wanted: string, isPattern: boolean): Promise<Element | null> {
  const nameOf = (control: HTMLElement): string => {
    const label = control instanceof HTMLInputElement ? control.labels?.[0] : undefined;
    const text = control.getAttribute('aria-label') ?? (label ?? control).textContent;
    return text.replace(/[\u2066-\u2069\u200e\u200f]/g, '').trim();
  };
  const isWanted = (name: string): boolean => (isPattern ? new RegExp(wanted).test(name) : name === wanted);
  const layer = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document;
  const control = [...layer.querySelectorAll<HTMLElement>('button, a, input, textarea')].find(
    (each) => each.getClientRects().length > 0 && isWanted(nameOf(each)),
  );
  if (!control || control.matches(':disabled, [aria-disabled=true], [inert], [inert] *')) return null;
  // A layer that is still opening takes no presses.
  if (getComputedStyle(control).pointerEvents === 'none') return null;
  const place = (): string => JSON.stringify(control.getBoundingClientRect());
  const before = place();
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
  return place() === before ? control : null;
}
