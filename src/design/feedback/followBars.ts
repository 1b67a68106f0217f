const between = 16;

const topOf = (element: Element): number => element.getBoundingClientRect().top;

/** How far the content of a layer that is opening still has to move. */
function distanceOf(layer: Element): number {
  const panel = layer.firstElementChild;
  return panel instanceof HTMLElement ? topOf(panel) - topOf(layer) - panel.offsetTop : 0;
}

/** The header, the tabs, and a strip that moves them down. */
const fixedParts = '[data-bar], [data-strip]:not([data-floating])';

/** Bottom of the header and the tabs. A message must not cover the back button. */
function endOfBars(page: Element): number {
  const distance = page instanceof HTMLDialogElement ? distanceOf(page) : 0;
  const bars = [...page.querySelectorAll(fixedParts)].map((bar) => bar.getBoundingClientRect()).sort((a, b) => a.top - b.top);
  return bars.reduce(
    (end, { top, bottom, height }) => (height > 0 && top - distance <= end + between ? Math.max(end, bottom - distance) : end),
    0,
  );
}

/** Keeps `--bars` at the bottom of the bars of the page or dialog below the element, also when another page opens there or the phone is rotated. */
export function followBars(element: HTMLElement, page: Element): () => void {
  const place = (): void => element.style.setProperty('--bars', `${endOfBars(page)}px`);
  place();
  const pages = new MutationObserver(place);
  pages.observe(page, { childList: true, subtree: true });
  const sizes = new ResizeObserver(place);
  for (const element of [page, ...page.children]) sizes.observe(element);
  // On low screens the bars scroll with their page.
  window.addEventListener('scroll', place, { capture: true, passive: true });
  return () => {
    pages.disconnect();
    sizes.disconnect();
    window.removeEventListener('scroll', place, { capture: true });
  };
}
