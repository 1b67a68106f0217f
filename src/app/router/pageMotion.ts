import './pageMotion.css';
import type { AppNavigation } from '../navigation/appNavigation';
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

/** On a desk pages change at once, as everywhere on the web; so they do where a browser cannot tell one movement from another. */
const isMoved = (): boolean =>
  matchMedia('(hover: none) and (prefers-reduced-motion: no-preference)').matches &&
  CSS.supports('selector(:active-view-transition-type(open))');

/** Whoever presses before a page has come to rest has it at once, and presses what lies there. */
export async function movePage(update: () => Promise<void>, types: string[] | false): Promise<void> {
  if (!types || !isMoved()) return update();
  const transition = document.startViewTransition({ update, types });
  const end = (): void => transition.skipTransition();
  addEventListener('pointerdown', end, { capture: true });
  // Ended early, it counts as failed.
  transition.ready.catch(() => undefined);
  transition.finished.catch(() => undefined).finally(() => removeEventListener('pointerdown', end, { capture: true }));
  return transition.updateCallbackDone;
}
