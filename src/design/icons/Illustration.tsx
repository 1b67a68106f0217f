/*
 * Places an icon on a card in front of a decorative line drawing. The whole is hidden from screen
 * readers, so the text beside it must carry the meaning.
 */
import { Icon, type IconName } from './Icon';
import styles from './Illustration.module.css';

interface Props {
  readonly icon: IconName;
  /**
   * Reaches the markup only as data-tone, so a new tone also needs a matching rule in the
   * stylesheet. Left out, it becomes 'primary'.
   */
  readonly tone?: 'primary' | 'up' | 'down' | 'warn' | undefined;
}

/** A large picture for results, empty lists and introductions. */
export function Illustration({ icon, tone = 'primary' }: Props) {
  return (
    <span className={styles.picture} data-tone={tone} aria-hidden="true">
      <svg className={styles.ground} viewBox="0 0 120 120" aria-hidden="true">
        <circle cx="60" cy="60" r="58" />
        <path d="M8 86l22-24 16 12 22-34 18 16 26-30" />
        <circle className={styles.dot} cx="98" cy="24" r="5" />
        <circle className={styles.ring} cx="20" cy="34" r="4" />
      </svg>
      <span className={styles.card}>
        <Icon name={icon} size={32} />
      </span>
    </span>
  );
}
