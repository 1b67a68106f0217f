import { useContext } from 'react';
import { NetworkUnavailableFailure } from '../../backend/http/failures';
import { mapErrorToFailure, unknownError } from '../../core/failures';
import { useTexts } from '../../l10n/useTexts';
import { EmptyView } from './EmptyView';
import styles from './EmptyView.module.css';
import { FailureDetails } from './failureDetails';
import { useRecovery } from './useRecovery';

interface Props {
  readonly failure?: unknown;
  readonly onRetry?: (() => unknown) | undefined;
}

/** Replaces content that failed to load, with a button to retry. Also retries when the network returns. */
export function ErrorView({ failure, onRetry }: Props) {
  const { t, message } = useTexts();
  const openDetails = useContext(FailureDetails);
  const told = failure === undefined ? undefined : mapErrorToFailure(failure);
  // The title already says what the general text says.
  const text = told && told.l10n !== unknownError ? message(told.l10n) : undefined;
  useRecovery(true, onRetry);
  return (
    <div role="alert" className={styles.alert}>
      <EmptyView
        icon={told instanceof NetworkUnavailableFailure ? 'offline' : 'alert'}
        tone="down"
        title={t('error_text')}
        text={text}
        action={onRetry && { label: t('error_load_again'), icon: 'refresh', onPress: onRetry }}
        more={told && openDetails && { label: t('tap_for_more_info'), onPress: () => openDetails(told, onRetry) }}
      />
    </div>
  );
}
