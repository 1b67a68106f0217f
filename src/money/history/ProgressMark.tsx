import { Icon, type IconName } from '../../design/icons/Icon';
import type { TransactionProgress } from '../model/transactionProgress';
import styles from './ProgressMark.module.css';

const icons = { succeed: 'check', failed: 'close', processing: 'clock' } as const satisfies Record<TransactionProgress, IconName>;

/** Icon for the state of a movement. */
export const ProgressMark = ({ progress }: { readonly progress: TransactionProgress }) => (
  <span className={styles.mark} data-progress={progress} aria-hidden="true">
    <Icon name={icons[progress]} size={28} />
  </span>
);
