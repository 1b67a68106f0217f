import type { Decimal } from '../../core/decimal';
import { trendOf } from '../../design/trendOf';
import { formatNumber } from '../../l10n/money';
import styles from './SignedVolumeChip.module.css';

interface Props {
  readonly volume: Decimal;
  /** For pending orders. */
  readonly isOutlined?: boolean | undefined;
}

/** Lots, with the direction as sign and colour. */
export function SignedVolumeChip({ volume, isOutlined }: Props) {
  return (
    <span className={styles.chip} data-sign={trendOf(volume)} data-outlined={isOutlined || undefined} dir="ltr">
      {formatNumber(volume, { showPlus: true })}
    </span>
  );
}
