import { Icon, type IconName } from './Icon';
import styles from './Illustration.module.css';

const pictures = {
  success: 'check',
  failure: 'warning',
  offline: 'offline',
  empty: 'search',
  trades: 'portfolio',
  history: 'history',
  notifications: 'bell',
  verification: 'shield',
  documents: 'idCard',
  security: 'lock',
  update: 'download',
  news: 'insights',
  money: 'wallet',
  accounts: 'accounts',
  chat: 'chat',
  gift: 'gift',
  waiting: 'clock',
} as const satisfies Record<string, IconName>;

export type IllustrationName = keyof typeof pictures;

interface Props {
  readonly name: IllustrationName;
  readonly size?: number | undefined;
}

export function Illustration({ name, size = 120 }: Props) {
  return (
    <span className={styles.picture} data-name={name} style={{ width: size, height: size }} aria-hidden="true">
      <Icon name={pictures[name]} size={size * 0.4} />
    </span>
  );
}
