import { classes } from '../classes';
import { useLabels } from '../useLabels';
import styles from './Loader.module.css';

/** Candles that rise and fall, for waiting of unknown length. */
export function Loader({ isSmall = false }: { readonly isSmall?: boolean | undefined }) {
  const say = useLabels();
  return (
    <span className={classes(styles.loader, isSmall && styles.small)} role="status" aria-label={say('loading')}>
      <i />
      <i />
      <i />
      <i />
    </span>
  );
}
