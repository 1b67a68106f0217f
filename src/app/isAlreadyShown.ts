/** Pages that show transactions of an account themselves. */
const moneyPages = /^\/trading-accounts\/([^/]+)\/(history-activities|transaction-overview|deposits\/[^/]+\/new)\b/;

/**
 * Whether the screen already shows the content of a push message, as a toast or on the page. The deposit form only does so while
 * its payment page is open (`isPaying`), which ends on the page of the deposit.
 */
export function isAlreadyShown(path: string, about: string | undefined, link: string | undefined, isPaying = false): boolean {
  if (about !== undefined && link?.split('?')[0] === about) return true;
  const [, account, page] = moneyPages.exec(link ?? '') ?? [];
  const [, shown, place = ''] = moneyPages.exec(path) ?? [];
  return page === 'history-activities' && shown === account && (isPaying || !place.startsWith('deposits'));
}
