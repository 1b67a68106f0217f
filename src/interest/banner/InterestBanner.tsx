import { Icon } from '../../design/icons/Icon';
import { formatNumber, formatPercent } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { interestTiers } from '../model/interestTiers';
import styles from './InterestBanner.module.css';

/** Invitation to the interest programme, for eligible users. */
export function InterestBanner({ onOpen }: { readonly onOpen: () => unknown }) {
  const { t } = useTexts();
  const highest = interestTiers.at(-1);
  if (!highest) return null;
  return (
    <button type="button" className={styles.banner} onClick={onOpen}>
      <span className={styles.texts}>
        <strong>{t('interest_banner_header', { value: formatNumber(highest.interest) })}</strong>
        <span>{t('interest_banner_description')}</span>
        <b>
          {t('interest_banner_button_title')}
          <Icon name="forward" size={14} />
        </b>
      </span>
      <span className={styles.picture} aria-hidden="true">
        <svg viewBox="0 0 100 100" aria-hidden="true">
          <circle cx="50" cy="50" r="43" />
          <path className={styles.line} d="M10 66l18-16 14 10 18-26 14 10 16-20" />
          <path className={styles.arc} d="M50 4a46 46 0 0 1 46 46" />
        </svg>
        {formatPercent(highest.interest)}
      </span>
    </button>
  );
}
