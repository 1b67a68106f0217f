interface Watch {
  readonly start: () => () => void;
  stop?: () => void;
}

interface Row {
  readonly watches: Set<Watch>;
  isVisible: boolean;
}

const rows = new Map<Element, Row>();
let observer: IntersectionObserver | undefined;

function startOrStop(entries: readonly IntersectionObserverEntry[]): void {
  for (const { target, isIntersecting } of entries) {
    const row = rows.get(target);
    if (!row || row.isVisible === isIntersecting) continue;
    row.isVisible = isIntersecting;
    for (const watch of row.watches) {
      if (isIntersecting) watch.stop = watch.start();
      else watch.stop?.();
    }
  }
}

/**
 * Runs updates only while an element is visible: calls `start` when it comes into view, and the returned function when it
 * leaves. Observe a whole row or card, because observing every text in it costs more than updating them.
 */
export function whileVisible(element: Element, start: Watch['start']): () => void {
  observer ??= new IntersectionObserver(startOrStop);
  const place = element.closest('li, section') ?? element;
  const row = rows.get(place) ?? { watches: new Set(), isVisible: false };
  if (!rows.has(place)) {
    rows.set(place, row);
    observer.observe(place);
  }
  const watch: Watch = { start };
  row.watches.add(watch);
  if (row.isVisible) watch.stop = start();
  return () => {
    if (row.isVisible) watch.stop?.();
    row.watches.delete(watch);
    if (row.watches.size > 0) return;
    observer?.unobserve(place);
    rows.delete(place);
  };
}
