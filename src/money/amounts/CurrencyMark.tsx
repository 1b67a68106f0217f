import { CurrencyFlag } from './CurrencyFlag';
import styles from './CurrencyMark.module.css';

/** Currency next to an amount. */
export function CurrencyMark({ code }: { readonly code: string }) {
  return (
    <span className={styles.mark}>
      <CurrencyFlag code={code} size={20} />
      {code}
    </span>
  );
}
