import { Flag } from '../../design/icons/Flag';
import styles from './CurrencyMark.module.css';

/** A currency beside its amount. Its code begins with its country's; cents have none. */
export function CurrencyMark({ code }: { readonly code: string }) {
  return (
    <span className={styles.mark}>
      {code.length === 3 && <Flag country={code.slice(0, 2)} size={20} />}
      {code}
    </span>
  );
}
