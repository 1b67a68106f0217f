import type { Chart } from 'klinecharts';

/** After this time in milliseconds the chart package shows its crosshair, which follows the finger in every direction. */
const longTap = 500;
/** Shorter movements have no direction, in pixels. */
const minMove = 5;

interface Pinch {
  readonly distance: number;
  readonly barWidth: number;
  x: number;
}

/**
 * Pinch zoom that follows the fingers, and vertical drags that scroll the page. The chart package zooms at its own pace and
 * prevents all scrolling. Returns a function that removes both.
 */
export function addGestures(element: HTMLElement, chart: Chart, barWidths: { readonly min: number; readonly max: number }): () => void {
  let pinch: Pinch | undefined;
  let start = { x: 0, y: 0, time: 0 };
  let owner: 'chart' | 'page' | undefined;

  const measure = (one: Touch, other: Touch): { distance: number; x: number } => ({
    distance: Math.max(1, Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY)),
    x: (one.clientX + other.clientX) / 2 - element.getBoundingClientRect().left,
  });

  const onStart = ({ touches, timeStamp }: TouchEvent): void => {
    const [one, other] = touches;
    pinch = one && other && { ...measure(one, other), barWidth: chart.getBarSpace().bar };
    if (!one || other) return;
    start = { x: one.clientX, y: one.clientY, time: timeStamp };
    owner = undefined;
  };

  const zoom = (from: Pinch, one: Touch, other: Touch): void => {
    const { distance, x } = measure(one, other);
    chart.scrollByDistance(x - from.x);
    from.x = x;
    const wanted = Math.min(barWidths.max, Math.max(barWidths.min, (from.barWidth * distance) / from.distance));
    chart.zoomAtCoordinate(wanted / chart.getBarSpace().bar, { x, y: 0 });
  };

  const onMove = (event: TouchEvent): void => {
    const [one, other] = event.touches;
    if (one && other) {
      event.stopPropagation();
      event.preventDefault();
      if (pinch) zoom(pinch, one, other);
      return;
    }
    if (owner === 'page') event.stopPropagation();
    if (!one || owner) return;
    const [right, down] = [Math.abs(one.clientX - start.x), Math.abs(one.clientY - start.y)];
    if (right + down < minMove) return;
    const isOnAxis = start.x - element.getBoundingClientRect().left > (chart.getSize('candle_pane', 'main')?.width ?? 0);
    owner = down > right && !isOnAxis && event.timeStamp - start.time < longTap ? 'page' : 'chart';
    // The package still sees this event, so that it does not take the touch for a tap. It only prevents cancelable ones.
    if (owner === 'page') Object.defineProperty(event, 'cancelable', { value: false });
  };

  /** A scrolling browser cancels the touch. The package only knows `touchend`, and would ignore the next touch. */
  const onCancel = ({ target, changedTouches }: TouchEvent): void => {
    target?.dispatchEvent(new TouchEvent('touchend', { bubbles: true, changedTouches: [...changedTouches] }));
  };

  const box = chart.getDom();
  if (box) Object.assign(box.style, { touchAction: 'auto', overscrollBehavior: 'auto' });

  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  element.addEventListener('touchstart', onStart, { ...options, passive: true });
  element.addEventListener('touchmove', onMove, { ...options, passive: false });
  element.addEventListener('touchcancel', onCancel, options);
  return () => listening.abort();
}
