import { useEffect, useEffectEvent, useRef } from 'react';
import { FrameHistory } from './frameHistory';

const checkInterval = 200;

interface Options {
  /** The back button first goes back inside the frame. Otherwise it leaves the page at once. */
  readonly canGoBack: boolean;
  readonly onFlood: () => void;
}

interface FrameHistoryControl {
  /** Call it when the frame shows another page. Steps that are not reported are found by themselves, a little later. */
  readonly check: () => void;
  /** Removes the frame's entries. */
  readonly close: () => Promise<void>;
}

/** Keeps the browser's history usable while a frame is open. */
export function useFrameHistory({ canGoBack, onFlood }: Options): FrameHistoryControl {
  const entries = useRef<FrameHistory>(undefined);
  const check = (): void => {
    if (entries.current?.isFlooded) onFlood();
    else if (!canGoBack) entries.current?.cover();
  };
  const repeat = useEffectEvent(check);
  useEffect(() => {
    const own = new FrameHistory();
    entries.current = own;
    const timer = setInterval(() => repeat(), checkInterval);
    return () => {
      clearInterval(timer);
      void own.close();
    };
  }, []);
  return { check, close: async () => entries.current?.close() };
}
