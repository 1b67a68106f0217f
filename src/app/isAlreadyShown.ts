/** Pages that show movements of an account themselves. A payment ends on the page of its deposit. */
const movementPages = /^\/trading-accounts\/([^/]+)\/(history-activities|transaction-overview|deposits\/[^/]+\/new)\b/;

/** Whether the screen already shows the content of a push message, as a toast or on the page. */
export function isAlreadyShown(path: string, about: string | undefined, link: string | undefined): boolean {
  if (about !== undefined && link?.split('?')[0] === about) return true;
  const [, account, page] = movementPages.exec(link ?? '') ?? [];
  return page === 'history-activities' && movementPages.exec(path)?.[1] === account;
}
