import type { ReactNode } from 'react';
import { Avatar, type LoadAvatar } from '../../design/controls/Avatar';
import { useTexts } from '../../l10n/useTexts';
import type { User } from '../../session/model/user';
import styles from './UserHeader.module.css';

interface Props {
  readonly user: User;
  readonly loadAvatar: LoadAvatar;
  /** The way to the client's profile and settings. */
  readonly onPress: () => unknown;
  /** Buttons at the end. */
  readonly children?: ReactNode;
}

/** Who is signed in, and how far the broker knows them. */
export function UserHeader({ user, loadAvatar, onPress, children }: Props) {
  const { t, message } = useTexts();
  return (
    <header className={styles.header}>
      <button type="button" className={styles.who} onClick={() => onPress()}>
        <Avatar id={user.avatarId} load={loadAvatar} size={44} />
        <span className={styles.texts}>
          <strong dir="auto">{user.fullName || t('profile_detail_title')}</strong>
          <small data-status={user.statusNumber}>{message(user.status)}</small>
        </span>
      </button>
      {children}
    </header>
  );
}
