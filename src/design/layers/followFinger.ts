const settle = 'transform 260ms cubic-bezier(0.32, 0.72, 0, 1)';

/**
 * Whether an element between the finger and the panel is scrolled. It scrolls first; the panel moves only when it is at its
 * top.
 */
function isScrolled(target: EventTarget | null, panel: HTMLElement): boolean {
  for (let element = target instanceof Element ? target : null; element && element !== panel; element = element.parentElement) {
    if (element.scrollTop > 0) return true;
  }
  return panel.scrollTop > 0;
}

/** Milliseconds before the release that decide how fast the finger was. */
const flickTime = 100;

/** Lets the user drag a bottom panel down. It closes if they release it far or fast enough. */
export function followFinger(panel: HTMLElement, onClose: () => void): () => void {
  let start: { x: number; y: number } | undefined;
  /** Since the touch. */
  let path: { readonly offset: number; readonly time: number }[] = [];
  let isPulling = false;
  let offset = 0;

  const begin = (x: number, y: number, target: EventTarget | null): void => {
    const isOwn = target instanceof Element && target.closest('[data-own-gestures], input, textarea') !== null;
    start = isOwn || isScrolled(target, panel) ? undefined : { x, y };
    path = [{ offset: 0, time: performance.now() }];
    isPulling = false;
  };

  const move = (x: number, y: number): boolean => {
    if (!start) return false;
    const down = y - start.y;
    if (!isPulling) {
      if (Math.abs(x - start.x) > Math.abs(down) || down < 0) {
        start = undefined;
        return false;
      }
      if (down < 4) return false;
      isPulling = true;
      panel.style.transition = 'none';
    }
    // Resists being pulled up.
    offset = down > 0 ? down : down / 6;
    panel.style.transform = `translateY(${offset}px)`;
    path.push({ offset, time: performance.now() });
    return true;
  };

  /** Pixels per millisecond during the last moments. */
  const speedNow = (): number => {
    const now = performance.now();
    const since = Math.max(now - flickTime, path[0]?.time ?? 0);
    const before = path.findLast(({ time }) => time <= since);
    return (offset - (before?.offset ?? 0)) / Math.max(1, now - since);
  };

  const end = (): void => {
    const from = start;
    start = undefined;
    if (!from || !isPulling) return;
    const speed = speedNow();
    isPulling = false;
    if (offset > panel.offsetHeight * 0.35 || (speed > 0.5 && offset > 30)) onClose();
    // Animates back. If the panel may close, its closing animation takes over.
    panel.style.transition = settle;
    panel.style.transform = '';
  };

  const onTouchStart = (event: TouchEvent): void => {
    const touch = event.touches[0];
    if (touch && event.touches.length === 1) begin(touch.clientX, touch.clientY, event.target);
    // A second finger ends the pull like a release: nothing would put the panel back later.
    else end();
  };
  const onTouchMove = (event: TouchEvent): void => {
    const touch = event.touches[0];
    if (touch && move(touch.clientX, touch.clientY) && event.cancelable) event.preventDefault();
  };
  const onMouseMove = (event: MouseEvent): void => {
    // Otherwise the release would count as a click on the handle, which has moved with the mouse.
    if (move(event.clientX, event.clientY)) panel.style.pointerEvents = 'none';
  };
  const onMouseUp = (): void => {
    window.removeEventListener('mousemove', onMouseMove);
    panel.style.pointerEvents = '';
    end();
  };
  const onMouseDown = (event: MouseEvent): void => {
    if (!(event.target instanceof Element) || !event.target.closest('[data-handle]')) return;
    begin(event.clientX, event.clientY, event.target);
    window.addEventListener('mousemove', onMouseMove);
    window.addEventListener('mouseup', onMouseUp, { once: true });
  };

  panel.addEventListener('touchstart', onTouchStart, { passive: true });
  panel.addEventListener('touchmove', onTouchMove, { passive: false });
  panel.addEventListener('touchend', end);
  panel.addEventListener('touchcancel', end);
  panel.addEventListener('mousedown', onMouseDown);
  return () => {
    panel.removeEventListener('touchstart', onTouchStart);
    panel.removeEventListener('touchmove', onTouchMove);
    panel.removeEventListener('touchend', end);
    panel.removeEventListener('touchcancel', end);
    panel.removeEventListener('mousedown', onMouseDown);
    window.removeEventListener('mousemove', onMouseMove);
    window.removeEventListener('mouseup', onMouseUp);
  };
}
