import { type PointerEvent, type RefObject, useEffect, useRef, useState } from 'react';
import { classes } from '../classes';
import styles from './LetterIndex.module.css';

interface Props {
  readonly letters: readonly string[];
  /** Scrolls, and contains one `data-letter` section per letter. */
  readonly list: RefObject<HTMLElement | null>;
}

const sectionOf = (list: HTMLElement, letter: string): HTMLElement | undefined =>
  [...list.querySelectorAll<HTMLElement>('[data-letter]')].find((section) => section.dataset.letter === letter);

/** The letter whose section takes up most of the view. */
function letterInView(list: HTMLElement): string | undefined {
  const top = list.scrollTop;
  const bottom = top + list.clientHeight;
  let largest = 0;
  let letter: string | undefined;
  for (const section of list.querySelectorAll<HTMLElement>('[data-letter]')) {
    const start = section.offsetTop;
    const end = start + section.offsetHeight;
    const part = (Math.min(end, bottom) - Math.max(start, top)) / (end - start);
    if (part > largest + 0.001) {
      largest = part;
      letter = section.dataset.letter;
    }
  }
  return letter;
}

/** A touch index beside the list. Hidden from screen readers, which can use the search. */
export function LetterIndex({ letters, list }: Props) {
  const [current, setCurrent] = useState(letters[0]);
  const [pressed, setPressed] = useState<string>();
  const isPressed = useRef(false);

  useEffect(() => {
    const element = list.current;
    if (!element) return;
    const follow = (): void => {
      if (!isPressed.current) setCurrent(letterInView(element));
    };
    element.addEventListener('scroll', follow, { passive: true });
    return () => element.removeEventListener('scroll', follow);
  }, [list]);

  const point = (event: PointerEvent<HTMLElement>): void => {
    if (!isPressed.current) return;
    const box = event.currentTarget.getBoundingClientRect();
    const index = Math.floor(((event.clientY - box.y) / box.height) * letters.length);
    const letter = letters[Math.min(letters.length - 1, Math.max(0, index))];
    if (!letter || letter === pressed) return;
    setPressed(letter);
    setCurrent(letter);
    if (list.current) list.current.scrollTop = sectionOf(list.current, letter)?.offsetTop ?? 0;
  };
  const release = (): void => {
    isPressed.current = false;
    setPressed(undefined);
  };

  return (
    <div className={styles.place} aria-hidden="true">
      <div
        className={styles.index}
        data-own-gestures
        onPointerDown={(event) => {
          isPressed.current = true;
          event.currentTarget.setPointerCapture(event.pointerId);
          point(event);
        }}
        onPointerMove={point}
        onPointerUp={release}
        onPointerCancel={release}
      >
        {letters.map((letter) => (
          <span key={letter} className={classes(styles.letter, letter === current && styles.current)}>
            {letter}
            {letter === pressed && <b className={styles.bubble}>{letter}</b>}
          </span>
        ))}
      </div>
    </div>
  );
}
