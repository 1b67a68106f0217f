import { useRouterState } from '@tanstack/react-router';
import { useTexts } from '../l10n/useTexts';
import styles from './PageWait.module.css';
import type { AppRouter } from './router/buildAppRouter';

/** Progress line for slow networks. The previous page stays until the next one is ready. */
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
