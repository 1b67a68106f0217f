import { useCallback, useSyncExternalStore } from 'react';

/** A phone in landscape. */
export const landscapePhone = '(orientation: landscape) and (max-height: 480px)';

export function useMedia(query: string): boolean {
  return useSyncExternalStore(
    useCallback(
      (onChange) => {
        const media = matchMedia(query);
        media.addEventListener('change', onChange);
        return () => media.removeEventListener('change', onChange);
      },
      [query],
    ),
    () => matchMedia(query).matches,
  );
}
