import { Button } from '../../design/controls/Button';
import { formatDurationClock } from '../../l10n/formatDurationClock';
import { useTexts } from '../../l10n/useTexts';
import styles from './ResendRow.module.css';

interface Props {
  /** Milliseconds until another code can be requested. */
  readonly remaining: number;
  readonly isResent: boolean;
  readonly isResending: boolean;
  readonly onResend: () => void;
}

const sentIsShownAbove = 57_000;

export function ResendRow({ remaining, isResent, isResending, onResend }: Props) {
  const { t } = useTexts();
  return (
    <div className={styles.row}>
      <span>{t('didnt_receive_code')}</span>
      {remaining <= 0 ? (
        <Button variant="text" isBusy={isResending} onPress={onResend}>
          {t('change_password_resend')}
        </Button>
      ) : isResent && remaining > sentIsShownAbove ? (
        <span className={styles.sent} role="status">
          {t('sent_verification_code_success')}
        </span>
      ) : (
        <span className={styles.wait}>{t('resend_in', { value: formatDurationClock(remaining, { showHours: false }) })}</span>
      )}
    </div>
  );
}
