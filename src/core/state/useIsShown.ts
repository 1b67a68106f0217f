import { type RefObject, useEffect, useRef } from 'react';

/** Whether the component is mounted: a late response must not close or leave what the user is looking at. */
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
