import type { ReactNode } from 'react';
import { classes } from '../classes';
import { Icon } from '../icons/Icon';
import styles from './Button.module.css';

interface Props {
  readonly url: string;
  readonly onPress?: (() => unknown) | undefined;
  readonly children: ReactNode;
}

/** A large button that opens an external page in a tab of its own. As a link, no browser blocks it. */
export function ButtonLink({ url, onPress, children }: Props) {
  return (
    <a className={classes(styles.button, styles.filled, styles.large)} href={url} target="_blank" rel="noopener" onClick={onPress}>
      <span className={styles.content}>
        <span>{children}</span>
        <Icon name="external" size={20} />
      </span>
    </a>
  );
}
