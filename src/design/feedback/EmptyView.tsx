import type { IconName } from '../icons/Icon';
import { Illustration } from '../icons/Illustration';
import { Button } from '../shared/Button';
import styles from './EmptyView.module.css';

interface Props {
  readonly icon?: IconName | undefined;
  readonly tone?: 'primary' | 'up' | 'down' | 'warn' | undefined;
  readonly title?: string | undefined;
  readonly text?: string | undefined;
  /** What to do next. */
  readonly action?: { readonly label: string; readonly icon?: IconName; readonly onPress: () => unknown } | undefined;
}

/** In place of content that is not there. */
export function EmptyView({ icon = 'search', tone, title, text, action }: Props) {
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
    </div>
  );
}
