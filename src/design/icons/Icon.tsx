import { classes } from '../classes';
import styles from './Icon.module.css';
import { type IconName, shapes } from './shapes';

export type { IconName };

interface Props {
  readonly name: IconName;
  /** Width and height in pixels. */
  readonly size?: number | undefined;
  readonly className?: string | undefined;
}

/** Hidden from screen readers: the control around it has a label. */
export function Icon({ name, size = 24, className }: Props) {
  const { line, fill, mirror } = shapes[name];
  return (
    <svg
      className={classes(styles.icon, mirror && styles.mirror, className)}
      width={size}
      height={size}
      viewBox="0 0 24 24"
      aria-hidden="true"
    >
      {fill && <path d={fill} fill="currentColor" fillRule="evenodd" fillOpacity={line && name === 'areaChart' ? 0.2 : 1} />}
      {line && <path d={line} />}
    </svg>
  );
}
