import type { Page } from 'playwright-core';

/** Elements that stand out of the screen, and texts that are cut; what scrolls sideways may be both. */
export function misfits(page: Page, { mayEndInDots = false } = {}): Promise<readonly string[]> {
  return page.evaluate((dots) => {
    const scrolls = (box: Element | null): boolean =>
      box !== null && (/auto|scroll/.test(getComputedStyle(box).overflowX) || scrolls(box.parentElement));
    return [...document.querySelectorAll('main *, dialog *')]
      .filter((element) => {
        const { left, right, width } = element.getBoundingClientRect();
        // One pixel wide is what only screen readers are told.
        if (width <= 1) return false;
        const { overflowX, textOverflow } = getComputedStyle(element);
        const isCut =
          element.childElementCount === 0 &&
          element.textContent &&
          element.scrollWidth > element.clientWidth + 1 &&
          overflowX !== 'visible' &&
          !(dots && textOverflow === 'ellipsis');
        return isCut || ((left < -1 || right > innerWidth + 1) && !scrolls(element.parentElement));
      })
      .map((element) => `${element.tagName} ${element.textContent}`);
  }, mayEndInDots);
}
