import styles from './PageDots.module.css';

interface Props {
  readonly count: number;
  readonly selected: number;
  /** One more place after the pages, drawn as a ring: where something new can be made. */
  readonly hasTrailingDot?: boolean | undefined;
}

/** Where a row of cards stands. The cards themselves are what one swipes. */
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
