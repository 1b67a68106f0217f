type Point = Pick<Touch, 'clientX' | 'clientY' | 'pageX' | 'pageY'>;

const kinds = [
  'mousedown',
  'mousemove',
  'mouseup',
  'click',
  'dblclick',
  'wheel',
  'touchstart',
  'touchmove',
  'touchend',
  'touchcancel',
] as const;

/**
 * For a layer that is rotated by CSS: converts pointer coordinates, because the chart package does not account for the
 * rotation.
 */
export function turnPointers(layer: HTMLElement): () => void {
  const turned = new WeakSet<Point>();

  const turn = (point: Point, frame: DOMRect): void => {
    if (turned.has(point)) return;
    turned.add(point);
    const x = frame.left + (point.clientY - frame.top);
    const y = frame.top + (frame.right - point.clientX);
    for (const [name, value] of Object.entries({ clientX: x, clientY: y, pageX: x, pageY: y })) {
      Object.defineProperty(point, name, { value, configurable: true });
    }
  };

  const onPointer = (event: Event): void => {
    const canvas = event.target instanceof Element ? event.target.closest('[data-drawn]') : null;
    if (!canvas || !layer.contains(canvas)) return;
    const frame = canvas.getBoundingClientRect();
    if (event instanceof MouseEvent) turn(event, frame);
    else if (event instanceof TouchEvent) {
      for (const list of [event.touches, event.changedTouches, event.targetTouches]) for (const touch of list) turn(touch, frame);
    }
  };

  for (const kind of kinds) window.addEventListener(kind, onPointer, { capture: true, passive: true });
  return () => {
    for (const kind of kinds) window.removeEventListener(kind, onPointer, { capture: true });
  };
}
