import type { Decimal } from '../../app/core/decimal';
import { formatNumber } from '../../l10n/money';
import styles from './SignedVolumeChip.module.css';

interface Props {
  readonly volume: Decimal;
  /** Pending orders are drawn as a frame: they are not in the market yet. */
  readonly isOutlined?: boolean | undefined;
}

/** Lots with the direction in sign and colour. */
export function SignedVolumeChip({ volume, isOutlined }: Props) {
  const sign = volume.gt(0) ? 'up' : volume.lt(0) ? 'down' : undefined;
  return (
    <span className={styles.chip} data-sign={sign} data-outlined={isOutlined || undefined} dir="ltr">
      {formatNumber(volume, { showPlus: true })}
    </span>
  );
}
