import { useCallback, useSyncExternalStore } from 'react';

/** A phone in landscape. A page that is zoomed to 400 % is as low, but too narrow for two columns. */
export const landscapePhone = '(orientation: landscape) and (max-height: 480px) and (min-width: 480px)';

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
