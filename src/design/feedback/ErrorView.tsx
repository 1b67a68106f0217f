import { useContext } from 'react';
import { mapErrorToFailure } from '../../core/failures';
import { useTexts } from '../../l10n/useTexts';
import { EmptyView } from './EmptyView';
import styles from './EmptyView.module.css';
import { FailureDetails } from './failureDetails';

interface Props {
  readonly failure?: unknown;
  readonly onRetry?: (() => unknown) | undefined;
}

/** Replaces content that failed to load, with a button to retry. */
export function ErrorView({ failure, onRetry }: Props) {
  const { t, message } = useTexts();
  const openDetails = useContext(FailureDetails);
  const told = failure === undefined ? undefined : mapErrorToFailure(failure);
  return (
    <div role="alert" className={styles.alone}>
      <EmptyView
        icon="alert"
        tone="down"
        title={t('error_text')}
        text={told && message(told.l10n)}
        action={onRetry && { label: t('error_load_again'), icon: 'refresh', onPress: onRetry }}
        more={told && openDetails && { label: t('tap_for_more_info'), onPress: () => openDetails(told) }}
      />
    </div>
  );
}
