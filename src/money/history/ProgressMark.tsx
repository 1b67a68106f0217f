import { Icon, type IconName } from '../../design/icons/Icon';
import type { overviewStatus } from './overviewStatus';
import styles from './ProgressMark.module.css';

type Look = ReturnType<typeof overviewStatus>['look'];

const icons: Readonly<Record<Look, IconName>> = { succeed: 'check', failed: 'close', processing: 'clock', ended: 'minus' };

/** Icon for the state of a transaction. */
export const ProgressMark = ({ look }: { readonly look: Look }) => (
  <span className={styles.mark} data-progress={look} aria-hidden="true">
    <Icon name={icons[look]} size={28} />
  </span>
);
