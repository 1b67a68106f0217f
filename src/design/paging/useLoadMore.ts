import { type RefCallback, useCallback, useEffectEvent } from 'react';

/** For a marker at the end of a list: loads the next page when it comes near the screen. */
export function useLoadMore(onLoadMore: () => unknown, hasMore: boolean): RefCallback<Element> {
  const load = useEffectEvent(onLoadMore);
  return useCallback(
    (end) => {
      if (!end || !hasMore) return;
      let isLoading = false;
      const observer = new IntersectionObserver(
        async ([entry]) => {
          if (isLoading || !entry?.isIntersecting) return;
          isLoading = true;
          try {
            await load();
          } finally {
            isLoading = false;
          }
          // After a short page the marker is still in view. Observing it again loads the next one; after a failure this
          // would loop forever.
          observer.unobserve(end);
          if (end.isConnected) observer.observe(end);
        },
        // Loads half a screen ahead, so that the user does not have to wait.
        { scrollMargin: '400px 0px' },
      );
      observer.observe(end);
      return () => observer.disconnect();
    },
    [hasMore],
  );
}
