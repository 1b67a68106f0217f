import { type MouseEvent, type PointerEvent, useRef } from 'react';

type Press = (() => unknown) | undefined;

/** Milliseconds. */
const long = 500;

/**
 * Distinguishes short and long presses; the secondary mouse button counts as long. Not every browser reports long presses,
 * and some send a click after one.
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
    // A click without a pointer comes from the keyboard.
    onClick: ({ detail }: MouseEvent) => {
      if (!isDone.current || detail === 0) onPress?.();
    },
  };
}
