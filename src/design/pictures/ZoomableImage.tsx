import { type PointerEvent, useRef } from 'react';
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
const between = (value: number, bound: number): number => Math.min(bound, Math.max(-bound, value));

/** Pinch or wheel zooms, a drag moves, a double tap zooms in and out. */
export function ZoomableImage({ src, alt }: Props) {
  const frame = useRef<HTMLDivElement>(null);
  const image = useRef<HTMLImageElement>(null);
  const fingers = useRef(new Map<number, Point>());
  const place = useRef({ scale: 1, x: 0, y: 0 });
  const lastTap = useRef(0);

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

  const move = (event: PointerEvent): void => {
    const before = fingers.current.get(event.pointerId);
    if (!before) return;
    const now = { x: event.clientX, y: event.clientY };
    const other = [...fingers.current].find(([id]) => id !== event.pointerId)?.[1];
    fingers.current.set(event.pointerId, now);
    if (other) {
      const distance = (point: Point): number => Math.max(1, Math.hypot(point.x - other.x, point.y - other.y));
      zoomAt({ x: (now.x + other.x) / 2, y: (now.y + other.y) / 2 }, distance(now) / distance(before));
    } else {
      const { scale, x, y } = place.current;
      put(scale, x + now.x - before.x, y + now.y - before.y);
    }
  };

  const release = (event: PointerEvent): void => void fingers.current.delete(event.pointerId);

  return (
    <div
      ref={frame}
      className={styles.frame}
      data-own-gestures
      onPointerDown={(event) => {
        event.currentTarget.setPointerCapture(event.pointerId);
        fingers.current.set(event.pointerId, { x: event.clientX, y: event.clientY });
        const isDouble = fingers.current.size === 1 && event.timeStamp - lastTap.current < 300;
        lastTap.current = event.timeStamp;
        if (isDouble && place.current.scale !== 1) put(1, 0, 0, true);
        else if (isDouble) zoomAt({ x: event.clientX, y: event.clientY }, closer, true);
      }}
      onPointerMove={move}
      onPointerUp={release}
      onPointerCancel={release}
      onWheel={(event) => zoomAt({ x: event.clientX, y: event.clientY }, Math.exp(-event.deltaY / 300))}
    >
      <img ref={image} src={src} alt={alt} draggable={false} />
    </div>
  );
}
