import { type RefCallback, useCallback, useEffectEvent } from 'react';

/** For the mark at the end of a list: when it comes near the screen, the next page is fetched, and then it counts anew. */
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
          // A short page leaves the mark in view: looked at again, it asks for the next one. After a failure that would never end.
          observer.unobserve(end);
          if (end.isConnected) observer.observe(end);
        },
        // Half a screen ahead, so that nobody who reads on has to wait.
        { scrollMargin: '400px 0px' },
      );
      observer.observe(end);
      return () => observer.disconnect();
    },
    [hasMore],
  );
}
