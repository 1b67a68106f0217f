const between = 16;

/** Where the bars at the top of the page end: its header and the tabs below. What lies over them takes the way back. */
function endOfBars(): number {
  const bars = [...document.querySelectorAll('[data-bar]')].map((bar) => bar.getBoundingClientRect()).sort((a, b) => a.top - b.top);
  return bars.reduce((end, { top, bottom, height }) => (height > 0 && top <= end + between ? Math.max(end, bottom) : end), 0);
}

/** Keeps the element's `--bars` at the end of the page's bars, also when another page opens below it. */
export function followBars(element: HTMLElement): () => void {
  const place = (): void => element.style.setProperty('--bars', `${endOfBars()}px`);
  place();
  const pages = new MutationObserver(place);
  pages.observe(document.body, { childList: true, subtree: true });
  return () => pages.disconnect();
}
