import type { Decimal } from '../../core/decimal';
import { SpokenText } from '../../design/text/SpokenText';
import { trendOf } from '../../design/trendOf';
import { formatNumber } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import styles from './SignedVolumeChip.module.css';

interface Props {
  readonly volume: Decimal;
  /** For pending orders. */
  readonly isOutlined?: boolean | undefined;
}

/** Lots, with the direction as sign and colour. */
export function SignedVolumeChip({ volume, isOutlined }: Props) {
  const { t } = useTexts();
  const sign = trendOf(volume);
  return (
    <span className={styles.chip} data-sign={sign} data-outlined={isOutlined || undefined} dir="ltr">
      {sign && <SpokenText>{t(sign === 'up' ? 'trade_buttons_buy_label' : 'trade_buttons_sell_label')} </SpokenText>}
      {formatNumber(volume, { showPlus: true })}
    </span>
  );
}
