import type { IconName } from '../icons/Icon';
import { Illustration } from '../icons/Illustration';
import { Button } from '../shared/Button';
import styles from './EmptyView.module.css';

interface Action {
  readonly label: string;
  readonly icon?: IconName;
  readonly onPress: () => unknown;
}

interface Props {
  readonly icon?: IconName | undefined;
  readonly tone?: 'primary' | 'up' | 'down' | 'warn' | undefined;
  readonly title?: string | undefined;
  readonly text?: string | undefined;
  /** What to do next. */
  readonly action?: Action | undefined;
  /** What there is to know besides. */
  readonly more?: Action | undefined;
}

/** In place of content that is not there. */
export function EmptyView({ icon = 'search', tone, title, text, action, more }: Props) {
  return (
    <div className={styles.view}>
      <Illustration icon={icon} tone={tone} />
      {title && <h2 className={styles.title}>{title}</h2>}
      {text && <p className={styles.text}>{text}</p>}
      {action && (
        <div className={styles.action}>
          <Button variant="outlined" size="medium" icon={action.icon} onPress={action.onPress}>
            {action.label}
          </Button>
        </div>
      )}
      {more && (
        <Button variant="text" size="small" onPress={more.onPress}>
          {more.label}
        </Button>
      )}
    </div>
  );
}
