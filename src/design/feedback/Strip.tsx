import type { ReactNode } from 'react';
import styles from './Strip.module.css';

interface Props {
  readonly tone?: 'plain' | 'error' | undefined;
  /** For one short line that comes and goes by itself: it moves nothing, and presses reach what it covers. */
  readonly isFloating?: boolean | undefined;
  readonly children: ReactNode;
}

/** Milliseconds. */
const noticeTime = 300;

/** What a strip moves takes no press for a moment: touches that are on their way were aimed at what was there. */
function settle(strip: Element | null): void {
  for (let moved = strip?.nextElementSibling; moved; moved = moved.nextElementSibling) {
    if (!moved.hasAttribute('popover')) moved.animate?.({ pointerEvents: ['none', 'none'] }, noticeTime);
  }
}

function guardMoved(strip: Element | null): () => void {
  settle(strip);
  return () => settle(strip);
}

/** A line across the page, above its content, as long as a condition holds. */
export function Strip({ tone = 'plain', isFloating, children }: Props) {
  return (
    <p
      ref={isFloating ? undefined : guardMoved}
      className={styles.strip}
      role="status"
      data-strip
      data-tone={tone}
      data-floating={isFloating}
    >
      {children}
    </p>
  );
}
