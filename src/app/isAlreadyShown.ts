import { routeNameAt } from '../core/routing/routeNameAt';
import type { RouteName } from '../core/routing/routes';
import { accountIn } from './navigation/pendingLink';

/** Pages that show transactions of an account themselves. */
const moneyPages: ReadonlySet<RouteName | undefined> = new Set(['historyActivities', 'transactionOverview']);

/**
 * Whether the screen already shows the content of a push message, as a toast or on the page. The deposit form only does so while
 * its payment page is open (`isPaying`), which ends on the page of the deposit.
 */
export function isAlreadyShown(path: string, about: string | undefined, link: string | undefined, isPaying = false): boolean {
  if (link === undefined) return false;
  if (link.split('?')[0] === about) return true;
  const page = routeNameAt(path);
  const isShown = moneyPages.has(page) || (isPaying && page === 'newDeposit');
  return isShown && routeNameAt(link) === 'historyActivities' && accountIn(link) === accountIn(path);
}
