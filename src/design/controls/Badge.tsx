import styles from './Badge.module.css';

/** Hidden at 0. */
export function Badge({ count }: { readonly count: number }) {
  return count > 0 ? <span className={styles.badge} data-count={count > 99 ? '99+' : count} /> : null;
}
