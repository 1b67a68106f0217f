import { type MouseEvent, type PointerEvent, useRef } from 'react';

type Press = (() => unknown) | undefined;

/** Milliseconds after which a press is a long one. */
const long = 500;

/**
 * Tells a press from a long one, which is also the other button of a mouse. Not every phone tells of long presses by itself,
 * and some tell of a usual one after it.
 */
export function usePresses(onPress: Press, onLongPress: Press) {
  const since = useRef(0);
  const isDone = useRef(false);
  if (!onLongPress) return { onClick: () => void onPress?.() };

  const pressLong = (): void => {
    if (!isDone.current) onLongPress();
    isDone.current = true;
  };
  return {
    onPointerDown: ({ timeStamp }: PointerEvent) => {
      since.current = timeStamp;
      isDone.current = false;
    },
    onPointerUp: ({ timeStamp, pointerType }: PointerEvent) => {
      if (pointerType !== 'mouse' && timeStamp - since.current >= long) pressLong();
    },
    onContextMenu: (event: MouseEvent) => {
      event.preventDefault();
      pressLong();
    },
    // The keyboard presses without a pointer.
    onClick: ({ detail }: MouseEvent) => {
      if (!isDone.current || detail === 0) onPress?.();
    },
  };
}
