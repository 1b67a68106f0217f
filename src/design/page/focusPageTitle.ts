/** For when the focused element is gone: the keyboard and screen readers continue from the heading. */
export function focusPageTitle(): void {
  if (document.activeElement === document.body) document.querySelector<HTMLElement>('h1[tabindex="-1"]')?.focus({ preventScroll: true });
}
