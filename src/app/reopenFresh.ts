/**
 * When the user returns from another site, the browser may restore the page from its cache: unlocked and with old prices.
 * Reloads it instead, and hides it until then.
 */
export function reopenFresh(): void {
  addEventListener('pagehide', ({ persisted }) => {
    if (persisted) document.documentElement.hidden = true;
  });
  addEventListener('pageshow', ({ persisted }) => {
    if (persisted) location.reload();
  });
}
