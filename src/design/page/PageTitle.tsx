import { type ReactNode, useEffect, useRef } from 'react';
import { classes } from '../classes';
import spoken from '../text/SpokenText.module.css';

interface Props {
  readonly className?: string | undefined;
  /** Only for those who listen: what is on screen says where one is. */
  readonly isSpoken?: boolean | undefined;
  /** For titles in a language that may be another than the page's. */
  readonly dir?: 'auto' | undefined;
  readonly children: ReactNode;
}

const app = document.title;

/** The page's heading. It names the browser's tab, and is where somebody who listens or uses the keyboard begins. */
export function PageTitle({ className, isSpoken, dir, children }: Props) {
  const heading = useRef<HTMLHeadingElement>(null);
  const title = typeof children === 'string' ? children : undefined;

  useEffect(() => {
    const before = document.title;
    if (title) document.title = app ? `${title} – ${app}` : title;
    return () => {
      document.title = before;
    };
  }, [title]);

  useEffect(() => {
    // A field that waits for typing, and a layer above the page, keep the focus.
    if (document.activeElement === document.body) heading.current?.focus({ preventScroll: true });
  }, []);

  return (
    <h1 ref={heading} tabIndex={-1} className={classes(isSpoken && spoken.text, className)} dir={dir}>
      {children}
    </h1>
  );
}
