const between = 16;

/** Where the bars at the top end: the header and the tabs below. What lies over them takes the way back. */
function endOfBars(page: Element): number {
  const bars = [...page.querySelectorAll('[data-bar]')].map((bar) => bar.getBoundingClientRect()).sort((a, b) => a.top - b.top);
  return bars.reduce((end, { top, bottom, height }) => (height > 0 && top <= end + between ? Math.max(end, bottom) : end), 0);
}

/** Keeps the element's `--bars` at the end of the bars of the page or dialog below it, also when another one opens there. */
export function followBars(element: HTMLElement, page: Element): () => void {
  const place = (): void => element.style.setProperty('--bars', `${endOfBars(page)}px`);
  place();
  const pages = new MutationObserver(place);
  pages.observe(page, { childList: true, subtree: true });
  return () => pages.disconnect();
}
