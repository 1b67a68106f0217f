import { Flag } from '../../design/icons/Flag';
import styles from './CurrencyMark.module.css';

/** Currency next to an amount. The flag follows from the first two letters; cents have none. */
export function CurrencyMark({ code }: { readonly code: string }) {
  return (
    <span className={styles.mark}>
      {code.length === 3 && <Flag country={code.slice(0, 2)} size={20} />}
      {code}
    </span>
  );
}
