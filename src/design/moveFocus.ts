import type { KeyboardEvent } from 'react';

const steps: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

/** Arrow keys, Home and End move the focus within a list, which is a single tab stop. */
export function moveFocus(event: KeyboardEvent<HTMLElement>, selector: string): void {
  // Together with another key, an arrow goes back in the browser.
  if (event.altKey || event.ctrlKey || event.metaKey) return;
  const items = [...event.currentTarget.querySelectorAll<HTMLElement>(selector)];
  const present = items.findIndex((item) => item.matches(':focus'));
  const ahead = getComputedStyle(event.currentTarget).direction === 'rtl' ? -1 : 1;
  const step = event.key === 'ArrowRight' ? ahead : event.key === 'ArrowLeft' ? -ahead : steps[event.key];
  const next =
    event.key === 'Home'
      ? 0
      : event.key === 'End'
        ? items.length - 1
        : step && present >= 0
          ? (present + step + items.length) % items.length
          : -1;
  const item = items[next];
  if (!item) return;
  event.preventDefault();
  item.focus();
}
