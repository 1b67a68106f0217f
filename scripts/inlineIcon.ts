import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

/** Writes the icon into the page. Some browsers request it again at every change of the address. */
export function inlineIcon(): Plugin {
  return {
    name: 'inline-icon',
    apply: 'build',
    transformIndexHtml: (page) =>
      page.replace('"/icon.svg"', () => `"data:image/svg+xml,${encodeURIComponent(readFileSync('public/icon.svg', 'utf8'))}"`),
  };
}
