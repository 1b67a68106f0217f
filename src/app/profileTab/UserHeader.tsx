import type { ReactNode } from 'react';
import { Icon } from '../../design/icons/Icon';
import { Avatar, type LoadAvatar } from '../../design/pictures/Avatar';
import { useTexts } from '../../l10n/useTexts';
import type { User } from '../../session/model/user';
import { needsApproval } from '../../verification/model/moneyRules';
import styles from './UserHeader.module.css';

interface Props {
  /** Undefined until the broker has sent the user's record: settings and sign-out are reachable without it. */
  readonly user: User | undefined;
  readonly loadAvatar: LoadAvatar;
  /** Opens the profile and settings. */
  readonly onPress: () => unknown;
  /** Opens the verification. */
  readonly onVerify: () => unknown;
  /** Buttons at the end. */
  readonly children?: ReactNode;
}

/** The signed-in user and their verification status. */
export function UserHeader({ user, loadAvatar, onPress, onVerify, children }: Props) {
  const { t, message } = useTexts();
  const status = user && message(user.status);
  return (
    <header className={styles.header} data-bar>
      <div className={styles.who}>
        <Avatar id={user?.avatarId} load={loadAvatar} size={44} />
        <div className={styles.texts}>
          <button type="button" className={styles.name} onClick={() => onPress()}>
            <span>{user?.fullName || t('profile_detail_title')}</span>
            <Icon name="forward" size={18} />
          </button>
          {needsApproval(user) ? (
            <button type="button" className={styles.status} data-status={user?.statusNumber} onClick={() => onVerify()}>
              {status}
              <Icon name="forward" size={14} />
            </button>
          ) : (
            <span className={styles.status} data-status={user?.statusNumber}>
              {status ?? '\u00a0'}
            </span>
          )}
        </div>
      </div>
      {children}
    </header>
  );
}
