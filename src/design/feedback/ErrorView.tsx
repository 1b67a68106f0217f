import { useContext, useState } from 'react';
import { CodeFailure } from '../../core/async/fetchCode';
import { mapErrorToFailure, noInternet, unknownError } from '../../core/failures';
import { useTexts } from '../../l10n/useTexts';
import { EmptyView } from './EmptyView';
import styles from './EmptyView.module.css';
import { FailureDetails } from './failureDetails';
import { useRecovery } from './useRecovery';

interface Props {
  readonly failure?: unknown;
  readonly onRetry?: (() => unknown) | undefined;
  /** Retries without a press; `onRetry` by default. */
  readonly onRecover?: (() => unknown) | undefined;
}

/** Replaces content that failed to load, with a button to retry. Also retries by itself. */
export function ErrorView({ failure, onRetry, onRecover = onRetry }: Props) {
  const { t, message } = useTexts();
  const openDetails = useContext(FailureDetails);
  const mapped = failure === undefined ? undefined : mapErrorToFailure(failure);
  // The title already says what the general text says.
  const text = mapped && mapped.l10n !== unknownError ? message(mapped.l10n) : undefined;
  const retry = mapped instanceof CodeFailure && mapped.isStuck ? () => location.reload() : onRetry;
  useRecovery(true, onRecover, mapped?.isTransient);
  const [isBusy, setBusy] = useState(false);
  const press = async (): Promise<void> => {
    setBusy(true);
    try {
      await retry?.();
    } finally {
      setBusy(false);
    }
  };
  return (
    <div role="alert" className={styles.alert}>
      <EmptyView
        icon={mapped?.l10n === noInternet ? 'offline' : 'alert'}
        tone="down"
        title={t('error_text')}
        text={text}
        action={retry && { label: t('error_load_again'), icon: 'refresh', isBusy, onPress: press }}
        more={mapped && openDetails && { label: t('tap_for_more_info'), onPress: () => openDetails(mapped, retry) }}
      />
    </div>
  );
}
