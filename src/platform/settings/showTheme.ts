import type { ThemeChoice } from './deviceSettings';

/** Styles depend on the attribute, so nothing has to render. */
export function showTheme(theme: ThemeChoice): void {
  const root = document.documentElement;
  root.dataset.theme = theme;
  const background = getComputedStyle(root).getPropertyValue('--background').trim();
  // Colours the browser's own bars, which would otherwise follow the device.
  if (background) for (const bar of document.querySelectorAll('meta[name="theme-color"]')) bar.setAttribute('content', background);
}
