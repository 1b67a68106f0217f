import type { Page } from 'playwright-core';

/**
 * Returns elements that overflow the screen, and truncated texts. Content of horizontally scrolling elements is allowed to
 * do both.
 */
export function misfits(page: Page, { mayEndInDots = false } = {}): Promise<readonly string[]> {
  return page.evaluate((dots) => {
    const scrolls = (box: Element | null): boolean =>
      box !== null && (/auto|scroll/.test(getComputedStyle(box).overflowX) || scrolls(box.parentElement));
    return [...document.querySelectorAll('main *, dialog *')]
      .filter((element) => {
        const { left, right, width } = element.getBoundingClientRect();
        // Texts for screen readers only are one pixel wide.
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
