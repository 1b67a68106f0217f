import { type RefObject, useEffect, useRef } from 'react';

/** Whether the control is on screen: an answer that comes later must not close or leave what the person looks at by then. */
export function useIsShown(): RefObject<boolean> {
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  return isShown;
}
