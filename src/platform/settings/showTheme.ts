import type { ThemeChoice } from './deviceSettings';

/** Styles follow the attribute: nothing renders anew. */
export function showTheme(theme: ThemeChoice): void {
  const root = document.documentElement;
  root.dataset.theme = theme;
  const background = getComputedStyle(root).getPropertyValue('--background').trim();
  // The browser's own bars, which else would go on following the device.
  if (background) for (const bar of document.querySelectorAll('meta[name="theme-color"]')) bar.setAttribute('content', background);
}
