import { type PointerEvent, useEffect, useEffectEvent, useRef } from 'react';
import styles from './ZoomableImage.module.css';

interface Point {
  readonly x: number;
  readonly y: number;
}

interface Props {
  readonly src: string;
  readonly alt: string;
}

const largest = 5;
/** Zoom factor of a double tap. */
const closer = 2.5;
/** Milliseconds between two taps that belong together, and pixels that a tapping finger may slip. */
const doubleTapTime = 300;
const tapDistance = 10;
const between = (value: number, bound: number): number => Math.min(bound, Math.max(-bound, value));

/** Pinch or wheel zooms, a drag moves, a double tap zooms in and out. */
export function ZoomableImage({ src, alt }: Props) {
  const frame = useRef<HTMLDivElement>(null);
  const image = useRef<HTMLImageElement>(null);
  const fingers = useRef(new Map<number, Point>());
  const place = useRef({ scale: 1, x: 0, y: 0 });
  /** Where and when the last finger came down; only one that stays there taps. */
  const press = useRef<Point & { readonly time: number }>(undefined);
  const lastTap = useRef(-Infinity);

  const put = (scale: number, x: number, y: number, isAnimated = false): void => {
    const { clientWidth = 0, clientHeight = 0 } = frame.current ?? {};
    const next = Math.min(largest, Math.max(1, scale));
    // The picture never leaves its frame.
    place.current = { scale: next, x: between(x, (clientWidth * (next - 1)) / 2), y: between(y, (clientHeight * (next - 1)) / 2) };
    if (!image.current) return;
    image.current.style.transition = isAnimated ? 'transform 300ms cubic-bezier(0, 0, 0.58, 1)' : 'none';
    image.current.style.transform = `translate(${place.current.x}px, ${place.current.y}px) scale(${next})`;
  };

  /** Keeps the point under the finger in place. */
  const zoomAt = (point: Point, factor: number, isAnimated = false): void => {
    const box = frame.current?.getBoundingClientRect();
    if (!box) return;
    const { scale, x, y } = place.current;
    const next = Math.min(largest, Math.max(1, scale * factor));
    const fromCenter = { x: point.x - box.x - box.width / 2, y: point.y - box.y - box.height / 2 };
    put(next, fromCenter.x - ((fromCenter.x - x) * next) / scale, fromCenter.y - ((fromCenter.y - y) * next) / scale, isAnimated);
  };

  const turn = useEffectEvent((event: WheelEvent): void => {
    // A pinch on a touchpad, which comes with Ctrl, would also enlarge the page, and that stays so afterwards.
    event.preventDefault();
    zoomAt({ x: event.clientX, y: event.clientY }, Math.exp(-event.deltaY / (event.ctrlKey ? 100 : 300)));
  });
  useEffect(() => {
    const element = frame.current;
    const listen = (event: WheelEvent): void => turn(event);
    element?.addEventListener('wheel', listen, { passive: false });
    return () => element?.removeEventListener('wheel', listen);
  }, []);

  const move = (event: PointerEvent): void => {
    const before = fingers.current.get(event.pointerId);
    if (!before) return;
    const now = { x: event.clientX, y: event.clientY };
    const other = [...fingers.current].find(([id]) => id !== event.pointerId)?.[1];
    fingers.current.set(event.pointerId, now);
    if (other) {
      const distance = (point: Point): number => Math.max(1, Math.hypot(point.x - other.x, point.y - other.y));
      zoomAt({ x: (before.x + other.x) / 2, y: (before.y + other.y) / 2 }, distance(now) / distance(before));
    }
    // Two fingers share the way.
    const part = other ? 2 : 1;
    const { scale, x, y } = place.current;
    put(scale, x + (now.x - before.x) / part, y + (now.y - before.y) / part);
  };

  const release = ({ pointerId, clientX: x, clientY: y, timeStamp }: PointerEvent): void => {
    fingers.current.delete(pointerId);
    const from = press.current;
    const isTap = from !== undefined && Math.hypot(x - from.x, y - from.y) < tapDistance && timeStamp - from.time < doubleTapTime;
    const isDouble = isTap && timeStamp - lastTap.current < doubleTapTime;
    lastTap.current = isTap && !isDouble ? timeStamp : -Infinity;
    if (!isDouble) return;
    if (place.current.scale === 1) zoomAt({ x, y }, closer, true);
    else put(1, 0, 0, true);
  };

  return (
    <div
      ref={frame}
      className={styles.frame}
      data-own-gestures
      onPointerDown={(event) => {
        event.currentTarget.setPointerCapture(event.pointerId);
        const point = { x: event.clientX, y: event.clientY };
        fingers.current.set(event.pointerId, point);
        press.current = fingers.current.size === 1 ? { ...point, time: event.timeStamp } : undefined;
      }}
      onPointerMove={move}
      onPointerUp={release}
      onPointerCancel={({ pointerId }) => fingers.current.delete(pointerId)}
    >
      <img ref={image} src={src} alt={alt} draggable={false} />
    </div>
  );
}
