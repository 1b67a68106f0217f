import { type PointerEvent, useRef } from 'react';

const enough = 40;

/**
 * Detects horizontal swipes between pages. The area needs `touch-action: pan-y`. A finger that slides within a field moves its
 * text.
 */
export function useSwipe(onSwipe: (step: 1 | -1) => unknown) {
  const start = useRef<{ readonly x: number; readonly y: number }>(undefined);
  return {
    onPointerDown: ({ clientX: x, clientY: y, target }: PointerEvent): void => {
      const isText = target instanceof Element && target.closest('label, input, textarea') !== null;
      start.current = isText ? undefined : { x, y };
    },
    onPointerUp: ({ clientX, clientY, pointerType, currentTarget }: PointerEvent): void => {
      if (!start.current) return;
      const across = clientX - start.current.x;
      if (pointerType !== 'touch' || Math.abs(across) < enough || Math.abs(across) < Math.abs(clientY - start.current.y)) return;
      const isBack = getComputedStyle(currentTarget).direction === 'rtl' ? across < 0 : across > 0;
      onSwipe(isBack ? -1 : 1);
    },
  };
}
