import { type RefObject, useEffect, useRef } from 'react';

/** Whether the component is mounted: a late response must not close or leave what the user is looking at. */
export function useIsMounted(): RefObject<boolean> {
  const isMounted = useRef(false);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);
  return isMounted;
}
