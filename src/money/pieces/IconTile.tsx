import { Icon, type IconName } from '../../design/icons/Icon';
import styles from './IconTile.module.css';

/** The picture at the head of a row that leads on. */
export function IconTile({ icon }: { readonly icon: IconName }) {
  return (
    <span className={styles.tile}>
      <Icon name={icon} size={20} />
    </span>
  );
}
