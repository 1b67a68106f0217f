import { type ReactNode, useEffect, useRef, useState } from 'react';
import type { Decimal } from '../../core/decimal';
import { Skeleton } from '../../design/controls/Skeleton';
import { useRecovery } from '../../design/feedback/useRecovery';
import { Icon } from '../../design/icons/Icon';
import { SpokenText } from '../../design/text/SpokenText';
import { formatMoney } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import styles from './OtherAmount.module.css';

interface Props {
  readonly label: string;
  /** `asking`: the amount is being calculated, and no old one is shown. */
  readonly status: 'none' | 'asking' | 'failed' | 'done';
  readonly amount?: string | undefined;
  /** For example "1 USD = 0.9243 EUR". */
  readonly rate?: string | undefined;
  /** The broker's fee. */
  readonly commission?: Decimal | undefined;
  readonly currency: string;
  /** Shows the currency. */
  readonly unit: ReactNode;
  /** Without a rate there is no amount. Called by a tap, and now and then. */
  readonly onRetry: () => void;
}

/** The other side of the typed amount: paid, received or arriving. */
export function OtherAmount({ label, status, amount, rate, commission, currency, unit, onRetry }: Props) {
  const { t } = useTexts();
  useRecovery(status === 'failed', onRetry, true);
  const box = useRef<HTMLDivElement>(null);
  const [first] = useState(amount);
  // Scrolls it into view above the keyboard, so that users see what they confirm.
  useEffect(() => {
    const isTyped = box.current?.parentElement?.contains(document.activeElement);
    if (status !== 'none' && isTyped) box.current?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
  }, [status]);
  return (
    <div ref={box} className={styles.other}>
      <div className={styles.way}>
        <span className={styles.arrow}>
          <Icon name="arrowDown" size={16} />
        </span>
        {rate && <span dir="ltr">{rate}</span>}
        {commission?.gt(0) && (
          <span>
            {t('label_commission')}: {formatMoney(commission)}
          </span>
        )}
      </div>
      <p className={styles.label}>{label}</p>
      <SpokenText role="status">
        {status === 'failed' && t('deposit_payment_amount_request_warning')}
        {status === 'done' && amount !== first && `${label} ${amount} ${currency}`}
      </SpokenText>
      <div className={styles.line}>
        {status === 'failed' && (
          <button type="button" className={styles.failure} onClick={onRetry}>
            {t('deposit_payment_amount_request_warning')} <u>{t('error_load_again')}</u>
          </button>
        )}
        {status === 'asking' && (
          <span className={styles.amount}>
            <Skeleton width={120} height={24} />
          </span>
        )}
        {(status === 'done' || status === 'none') && (
          <strong
            className={styles.amount}
            data-none={status === 'none' || undefined}
            data-length={(amount?.length ?? 0) > 11 ? 'long' : undefined}
          >
            {status === 'done' ? amount : '0'}
          </strong>
        )}
        {unit}
      </div>
    </div>
  );
}
