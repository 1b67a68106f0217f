import type { ThemeChoice } from './deviceSettings';

/** For `public/theme.js`, which sets the theme of the next start before the first paint. */
export function keepFirstTheme(theme: ThemeChoice | undefined): void {
  try {
    if (theme) localStorage.setItem('theme', theme);
    else localStorage.removeItem('theme');
  } catch {
    // Storage is blocked: the next start begins in the device's theme.
  }
}
