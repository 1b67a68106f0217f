/**
 * Going back from another site, the browser shows the page as it was left: open, with its prices standing still. It is
 * loaded anew instead, which asks for the access code, and nothing of it is seen meanwhile.
 */
export function reopenFresh(): void {
  addEventListener('pagehide', ({ persisted }) => {
    if (persisted) document.documentElement.hidden = true;
  });
  addEventListener('pageshow', ({ persisted }) => {
    if (persisted) location.reload();
  });
}
