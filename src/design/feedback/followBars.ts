const between = 16;

/** Bottom of the header and the tabs. A message must not cover the back button. */
function endOfBars(page: Element): number {
  const bars = [...page.querySelectorAll('[data-bar]')].map((bar) => bar.getBoundingClientRect()).sort((a, b) => a.top - b.top);
  return bars.reduce((end, { top, bottom, height }) => (height > 0 && top <= end + between ? Math.max(end, bottom) : end), 0);
}

/** Keeps `--bars` at the bottom of the bars of the page or dialog below the element, also when another page opens there. */
export function followBars(element: HTMLElement, page: Element): () => void {
  const place = (): void => element.style.setProperty('--bars', `${endOfBars(page)}px`);
  place();
  const pages = new MutationObserver(place);
  pages.observe(page, { childList: true, subtree: true });
  return () => pages.disconnect();
}
