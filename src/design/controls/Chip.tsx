import type { ReactNode } from 'react';
import { Icon, type IconName } from '../icons/Icon';
import styles from './Chip.module.css';

interface Props {
  readonly isSelected?: boolean | undefined;
  readonly icon?: IconName | undefined;
  /** Without it the chip is a label. */
  readonly onPress?: (() => unknown) | undefined;
  readonly tone?: 'plain' | 'up' | 'down' | 'warn' | 'primary' | undefined;
  readonly children: ReactNode;
}

export function Chip({ isSelected, icon, onPress, tone = 'plain', children }: Props) {
  const content = (
    <span className={styles.chip} data-tone={tone} data-selected={isSelected || undefined}>
      {icon && <Icon name={icon} size={16} />}
      {children}
    </span>
  );
  if (!onPress) return content;
  return (
    <button type="button" className={styles.button} aria-pressed={isSelected} onClick={onPress}>
      {content}
    </button>
  );
}
