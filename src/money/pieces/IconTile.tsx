import { Icon, type IconName } from '../../design/icons/Icon';
import styles from './IconTile.module.css';

/** Icon at the start of a row. */
export function IconTile({ icon }: { readonly icon: IconName }) {
  return (
    <span className={styles.tile}>
      <Icon name={icon} size={20} />
    </span>
  );
}
