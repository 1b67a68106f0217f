import styles from './PageDots.module.css';

interface Props {
  readonly count: number;
  readonly selected: number;
  /** An additional ring after the last dot, for adding something. */
  readonly hasTrailingDot?: boolean | undefined;
  readonly onSelect: (index: number) => void;
}

/** Position within swipeable cards; a press on a dot opens its card. Hidden from screen readers, which use the cards. */
export function PageDots({ count, selected, hasTrailingDot = false, onSelect }: Props) {
  const dots = Array.from({ length: count + (hasTrailingDot ? 1 : 0) }, (_, index) => index);
  return (
    <div className={styles.dots} aria-hidden="true">
      {dots.map((index) => (
        <button
          key={index}
          type="button"
          tabIndex={-1}
          data-selected={index === selected || undefined}
          data-ring={index === count || undefined}
          onClick={() => onSelect(index)}
        />
      ))}
    </div>
  );
}
