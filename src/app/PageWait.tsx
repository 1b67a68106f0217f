import { useRouterState } from '@tanstack/react-router';
import { useLabels } from '../design/useLabels';
import styles from './PageWait.module.css';
import type { AppRouter } from './router/router';

/** Shows on a slow network that a tap was heard: the page before stays until the next one is there. */
export function PageWait({ router }: { readonly router: AppRouter }) {
  const isLoading = useRouterState({ router, select: (state) => state.isLoading });
  const say = useLabels();
  return isLoading && <div className={styles.line} role="progressbar" aria-label={say('loading')} />;
}
