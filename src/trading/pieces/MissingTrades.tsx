import { Notice } from '../../design/feedback/Notice';
import { useTexts } from '../../l10n/useTexts';
import styles from './MissingTrades.module.css';

/** Above a list from which unreadable records were left out: nobody must believe that these trades do not exist. */
export function MissingTrades() {
  const { t } = useTexts();
  return (
    <div className={styles.missing}>
      <Notice>{t('portfolio_trades_missing')}</Notice>
    </div>
  );
}
