import { useRouterState } from '@tanstack/react-router';
import { useTexts } from '../l10n/useTexts';
import styles from './PageWait.module.css';
import type { AppRouter } from './router/buildAppRouter';

/** Shows on a slow network that a tap was heard: the page before stays until the next one is there. */
export function PageWait({ router }: { readonly router: AppRouter }) {
  const isLoading = useRouterState({ router, select: (state) => state.isLoading });
  const { t } = useTexts();
  return (
    isLoading && (
      <div role="status">
        <div className={styles.line} role="progressbar" aria-label={t('label_loading')} />
      </div>
    )
  );
}
