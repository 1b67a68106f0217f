import styles from './Skeleton.module.css';

interface Props {
  readonly width?: number | string | undefined;
  readonly height?: number | string | undefined;
  readonly radius?: number | string | undefined;
}

/** Placeholder with a shimmer, for content that is loading. */
export const Skeleton = ({ width = '100%', height = 16, radius = 8 }: Props) => (
  <span className={styles.block} style={{ width, height, borderRadius: radius }} aria-hidden="true" />
);
