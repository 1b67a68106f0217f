import { useEffect, useEffectEvent, useRef } from 'react';
import { FrameHistory } from './frameHistory';

const checkInterval = 200;

interface Options {
  /** The back button first goes back inside the frame. Otherwise it leaves the page at once. */
  readonly canGoBack: boolean;
  readonly onFlood: () => void;
}

/** Keeps the browser's history usable while a frame is open. Returns what removes the frame's entries. */
export function useFrameHistory({ canGoBack, onFlood }: Options): () => Promise<void> {
  const entries = useRef<FrameHistory>(undefined);
  const stop = useEffectEvent(onFlood);
  useEffect(() => {
    const own = new FrameHistory();
    entries.current = own;
    const timer = setInterval(() => {
      if (own.isFlooded) stop();
      else if (!canGoBack) own.cover();
    }, checkInterval);
    return () => {
      clearInterval(timer);
      void own.close();
    };
  }, [canGoBack]);
  return async () => entries.current?.close();
}
