import type { ReactNode } from 'react';
import { classes } from '../classes';
import styles from './Skeleton.module.css';

interface Props {
  readonly width?: number | string | undefined;
  readonly height?: number | string | undefined;
  readonly radius?: number | string | undefined;
  /** Only a frame: for a shape that holds others. */
  readonly isOutlined?: boolean | undefined;
  readonly children?: ReactNode;
}

/** The place of something that is still loading, with a light band passing over it. */
export function Skeleton({ width = '100%', height = 16, radius = 8, isOutlined, children }: Props) {
  return (
    <span
      className={classes(styles.block, isOutlined && styles.outlined)}
      style={{ width, height, borderRadius: radius }}
      aria-hidden="true"
    >
      {children}
    </span>
  );
}
