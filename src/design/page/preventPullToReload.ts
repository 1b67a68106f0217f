import { isIPhone } from '../../core/isIPhone';

function isScrolling(target: EventTarget | null): boolean {
  for (let element = target instanceof Element ? target : null; element; element = element.parentElement) {
    if (element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY)) return true;
  }
  return false;
}

/**
 * On iPhones, pulling down what does not scroll would reload the app, and the user would have to type the access code again:
 * `overscroll-behavior` only has an effect on what scrolls.
 */
export function preventPullToReload(): void {
  if (!isIPhone()) return;
  let start: { readonly x: number; readonly y: number } | undefined;
  const begin = ({ touches: [touch, second] }: TouchEvent): void => {
    start = touch && !second ? { x: touch.clientX, y: touch.clientY } : undefined;
  };
  const move = (event: TouchEvent): void => {
    const [touch] = event.touches;
    if (!start || !touch) return;
    const isDown = touch.clientY - start.y > Math.abs(touch.clientX - start.x);
    if (isDown && event.cancelable && !isScrolling(event.target)) event.preventDefault();
    else start = undefined;
  };
  document.addEventListener('touchstart', begin, { passive: true });
  document.addEventListener('touchmove', move, { passive: false });
}
