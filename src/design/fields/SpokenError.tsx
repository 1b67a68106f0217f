import { useLayoutEffect, useRef, useState } from 'react';
import spoken from '../text/SpokenText.module.css';

interface Props {
  /** Of the field. */
  readonly label?: string | undefined;
  readonly error: string | undefined;
}

/**
 * Reads out an error of the field around it, if it appears while the user edits or leaves the field. After a submit, all errors appear
 * at once: then the first wrong field gets the focus, and its description is read.
 */
export function SpokenError({ label, error }: Props) {
  const region = useRef<HTMLSpanElement>(null);
  const [text, setText] = useState<string>();
  useLayoutEffect(() => {
    const { activeElement } = document;
    // Nothing has the focus while it moves on.
    const isHere = activeElement === document.body || region.current?.parentElement?.contains(activeElement);
    setText(error && isHere ? [label, error].filter(Boolean).join(': ') : undefined);
    // Later it would be read again whenever a dialog above the page closes.
    const timer = setTimeout(() => setText(undefined), 5000);
    return () => clearTimeout(timer);
  }, [label, error]);
  return (
    <span ref={region} className={spoken.text} role="status">
      {text}
    </span>
  );
}
