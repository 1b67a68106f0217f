import { Icon } from '../icons/Icon';
import styles from './AddressBar.module.css';

/** Names the site of an external page. Empty if it is unknown. */
export function AddressBar({ address }: { readonly address: URL | undefined }) {
  return (
    <p className={styles.address} dir="ltr" aria-hidden="true">
      {address?.protocol === 'https:' && <Icon name="lock" size={16} />}
      <span>
        <bdi>{address?.host}</bdi>
      </span>
    </p>
  );
}
