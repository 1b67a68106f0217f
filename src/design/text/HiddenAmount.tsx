import { useTexts } from '../../l10n/useTexts';
import { classes } from '../classes';
import styles from './HiddenAmount.module.css';
import spoken from './SpokenText.module.css';

/** What screen readers say in place of a hidden live amount, which is the element before it: its `data-sign` says the direction. */
export function HiddenAmount() {
  const { t } = useTexts();
  return <span className={classes(spoken.text, styles.hidden)}>{t('label_amount_hidden')}</span>;
}
