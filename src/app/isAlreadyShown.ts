/** Pages that show by themselves how the money of an account moves; a payment ends on the deposit's own page. */
const movementPages = /^\/trading-accounts\/([^/]+)\/(history-activities|transaction-overview|deposits\/[^/]+\/new)\b/;

/**
 * Whether the screen already says what a message is about: the app's own words, or the page, as news of money lead to the
 * history of their account.
 */
export function isAlreadyShown(path: string, about: string | undefined, link: string | undefined): boolean {
  if (about !== undefined && link?.split('?')[0] === about) return true;
  const [, account, page] = movementPages.exec(link ?? '') ?? [];
  return page === 'history-activities' && movementPages.exec(path)?.[1] === account;
}
