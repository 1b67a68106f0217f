import './pageMotion.css';
import { acceptPress } from '../../design/layers/guardSecondTap';
import type { AppNavigation } from '../navigation/appNavigation';
import type { PageEntry } from './pages';

interface Move {
  readonly from: Pick<PageEntry, 'inHome' | 'isSwift'> | undefined;
  readonly to: Pick<PageEntry, 'inHome' | 'isSwift'> | undefined;
  /** Query of the next page. */
  readonly search: string;
  readonly motion: AppNavigation['motion'];
}

/** View transition types for the style sheet; false for no animation. */
export function pageMotion({ from, to, search, motion }: Move): string[] | false {
  if (!from || !to) return false;
  const isAtOnce = to.isSwift && search.includes('show-open-transition=false');
  const way = motion === 'return' ? motion : to.isSwift && !isAtOnce ? 'open' : !isAtOnce && motion;
  if (!way) return false;
  return [way, from.inHome && to.inHome ? 'inner' : 'whole', ...(from.isSwift || to.isSwift ? ['swift'] : [])];
}

/** No animation on desktops, and in browsers without transition types. */
const isMoved = (): boolean =>
  matchMedia('(hover: none) and (prefers-reduced-motion: no-preference)').matches &&
  CSS.supports('selector(:active-view-transition-type(open))');

/** A press during the animation ends it and reaches the new page. One that began before was meant for the previous page. */
export async function movePage(update: () => Promise<void>, types: string[] | false): Promise<void> {
  if (!types || !isMoved()) return update();
  const transition = document.startViewTransition({ update, types });
  let start = Number.POSITIVE_INFINITY;
  const end = ({ timeStamp }: PointerEvent): void => {
    transition.skipTransition();
    if (timeStamp > start) acceptPress();
  };
  addEventListener('pointerdown', end, { capture: true });
  transition.ready.then(
    () => {
      start = performance.now();
    },
    // A skipped transition rejects.
    () => undefined,
  );
  transition.finished.catch(() => undefined).finally(() => removeEventListener('pointerdown', end, { capture: true }));
  return transition.updateCallbackDone;
}
