import { type PointerEvent, useRef } from 'react';

const enough = 40;

/** Detects horizontal swipes between pages. The area needs `touch-action: pan-y`. */
export function useSwipe(onSwipe: (step: 1 | -1) => unknown) {
  const start = useRef({ x: 0, y: 0 });
  return {
    onPointerDown: ({ clientX: x, clientY: y }: PointerEvent): void => {
      start.current = { x, y };
    },
    onPointerUp: ({ clientX, clientY, pointerType, currentTarget }: PointerEvent): void => {
      const across = clientX - start.current.x;
      if (pointerType !== 'touch' || Math.abs(across) < enough || Math.abs(across) < Math.abs(clientY - start.current.y)) return;
      const isBack = getComputedStyle(currentTarget).direction === 'rtl' ? across < 0 : across > 0;
      onSwipe(isBack ? -1 : 1);
    },
  };
}
