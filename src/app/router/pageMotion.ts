import './pageMotion.css';
import type { AppNavigation } from '../navigation/history';
import type { PageEntry } from './pages';

interface Move {
  readonly from: Pick<PageEntry, 'inHome' | 'isSwift'> | undefined;
  readonly to: Pick<PageEntry, 'inHome' | 'isSwift'> | undefined;
  /** Of the page that comes. */
  readonly search: string;
  readonly motion: AppNavigation['motion'];
}

/** What the styles know a movement by; false where the next page simply stands there. */
export function pageMotion({ from, to, search, motion }: Move): string[] | false {
  if (!from || !to) return false;
  const isAtOnce = to.isSwift && search.includes('show-open-transition=false');
  const way = motion === 'return' ? motion : to.isSwift && !isAtOnce ? 'open' : !isAtOnce && motion;
  if (!way) return false;
  return [way, from.inHome && to.inHome ? 'inner' : 'whole', ...(from.isSwift || to.isSwift ? ['swift'] : [])];
}
