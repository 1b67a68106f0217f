import type { ReactNode } from 'react';
import { Button } from '../controls/Button';
import type { IconName } from '../icons/Icon';
import { Illustration } from '../icons/Illustration';
import { PageTitle } from '../page/PageTitle';
import styles from './EmptyView.module.css';

interface Action {
  readonly label: string;
  readonly icon?: IconName;
  readonly isBusy?: boolean;
  readonly onPress: () => unknown;
}

interface Props {
  /** The view is the only content of the page: it is centred, and its title is the page's heading. */
  readonly isPage?: boolean | undefined;
  readonly icon?: IconName | undefined;
  readonly tone?: 'primary' | 'up' | 'down' | 'warn' | undefined;
  readonly title?: string | undefined;
  readonly text?: string | undefined;
  /** The next step for the user. */
  readonly action?: Action | undefined;
  /** A secondary action. */
  readonly more?: Action | undefined;
  /** Buttons other than `action`. */
  readonly children?: ReactNode;
}

/** Replaces missing content. */
export function EmptyView({ isPage, icon = 'search', tone, title, text, action, more, children }: Props) {
  return (
    <div className={styles.view}>
      <Illustration icon={icon} tone={tone} />
      {title && (isPage ? <PageTitle className={styles.title}>{title}</PageTitle> : <h2 className={styles.title}>{title}</h2>)}
      {text && <p className={styles.text}>{text}</p>}
      {action && (
        <div className={styles.action}>
          <Button variant="outlined" size="medium" icon={action.icon} isBusy={action.isBusy} onPress={action.onPress}>
            {action.label}
          </Button>
        </div>
      )}
      {children}
      {more && (
        <Button variant="text" size="small" onPress={more.onPress}>
          {more.label}
        </Button>
      )}
    </div>
  );
}
