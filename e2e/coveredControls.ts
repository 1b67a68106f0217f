import type { Page } from 'playwright-core';

/** Returns the controls of the page, or of the layer above it, whose middle lies under something else wherever the user scrolls to. */
export const coveredControls = (page: Page): Promise<readonly string[]> =>
  page.evaluate(async () => {
    // The page follows a change of its size within two frames.
    for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
    const layer = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document;
    return [...layer.querySelectorAll<HTMLElement>('button:enabled, a[href], input:enabled, textarea:enabled')]
      .filter(
        (control) => !control.closest('[data-toast], [inert], [aria-hidden=true]') && control.checkVisibility({ visibilityProperty: true }),
      )
      .filter((control) => {
        control.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' });
        // The first line of a link: the middle of several lines may be beside it.
        const { x, y, width, height } = control.getClientRects()[0] ?? new DOMRect();
        const found = document.elementFromPoint(x + width / 2, y + height / 2);
        // Fields for screen readers only are some pixels wide.
        return width > 8 && !control.contains(found) && found?.closest('label')?.control !== control;
      })
      .map((control) => control.getAttribute('aria-label') || control.textContent || control.outerHTML);
  });
