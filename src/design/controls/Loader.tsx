import { useTexts } from '../../l10n/useTexts';
import { classes } from '../classes';
import styles from './Loader.module.css';

/** Candles that rise and fall, for waiting of unknown length. */
export function Loader({ isSmall = false }: { readonly isSmall?: boolean | undefined }) {
  const { t } = useTexts();
  return (
    <span className={classes(styles.loader, isSmall && styles.small)} role="status" aria-label={t('label_loading')}>
      <i />
      <i />
      <i />
      <i />
    </span>
  );
}
