import { type ReactNode, useEffect, useRef } from 'react';
import { classes } from '../classes';
import { focusNew } from '../focusNew';
import { SpokenText } from '../text/SpokenText';
import spoken from '../text/SpokenText.module.css';

interface Props {
  readonly className?: string | undefined;
  /** Only for screen readers, if the screen makes clear which page it is. */
  readonly isSpoken?: boolean | undefined;
  /** For titles whose language may differ from the page's. */
  readonly dir?: 'auto' | undefined;
  /** Tells pages with the same title apart, for screen readers and in the browser's tab. */
  readonly detail?: string | undefined;
  readonly children: ReactNode;
}

const app = document.title;

/** Milliseconds. */
const pause = 150;

/**
 * The page's heading. It sets the title of the browser's tab, and gets the focus, so that screen readers and the keyboard
 * start there.
 */
export function PageTitle({ className, isSpoken, dir, detail, children }: Props) {
  const heading = useRef<HTMLHeadingElement>(null);
  const title = typeof children === 'string' ? [children, detail].filter(Boolean).join(', ') : undefined;

  useEffect(() => {
    const before = document.title;
    // The window of an installed app names it already.
    const isInstalled = matchMedia('(display-mode: standalone)').matches;
    document.title = [title, !isInstalled && app].filter(Boolean).join(' – ');
    return () => {
      document.title = before;
    };
  }, [title]);

  useEffect(() => {
    return focusNew(() => {
      const { activeElement } = document;
      // Takes it from the tab that was pressed, but not from a field or a layer above the page. Without any focus in between,
      // screen readers would first read the title of the last page.
      if (activeElement === document.body || activeElement?.matches('nav a')) heading.current?.focus({ preventScroll: true });
    }, pause);
  }, []);

  return (
    <h1 ref={heading} tabIndex={-1} className={classes(isSpoken && spoken.text, className)} dir={dir}>
      {children}
      {detail && <SpokenText>, {detail}</SpokenText>}
    </h1>
  );
}
