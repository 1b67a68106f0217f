import styles from './PageDots.module.css';

interface Props {
  readonly count: number;
  readonly selected: number;
  /** An additional ring after the last dot, for adding something. */
  readonly hasTrailingDot?: boolean | undefined;
}

/** Position within swipeable cards. Hidden from screen readers, which use the cards. */
export function PageDots({ count, selected, hasTrailingDot = false }: Props) {
  const dots = Array.from({ length: count + (hasTrailingDot ? 1 : 0) }, (_, index) => index);
  return (
    <div className={styles.dots} aria-hidden="true">
      {dots.map((index) => (
        <i key={index} data-selected={index === selected || undefined} data-ring={index === count || undefined} />
      ))}
    </div>
  );
}
