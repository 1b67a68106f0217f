import { useEffect, useRef } from 'react';
import styles from './SpokenText.module.css';

interface Props {
  /** Read out once, wherever it is shown. */
  readonly message: object;
  readonly role: 'status' | 'alert';
  readonly lang?: string | undefined;
  readonly children: string;
}

/** Milliseconds until the focus has come to rest after a press. */
const pause = 500;
const announced = new WeakSet<object>();

/**
 * Reads out a message that appears by itself. Screen readers skip a text that arrives together with its region or while the focus
 * moves, and read only the buttons of a message that has some.
 */
export function Announcement({ message, role, lang, children }: Props) {
  const region = useRef<HTMLSpanElement>(null);
  const content = useRef<ShadowRoot>(undefined);
  useEffect(() => {
    // The page shows the text already: apart from it, a search finds the message only once.
    content.current ??= region.current?.attachShadow({ mode: 'closed' });
    if (announced.has(message)) return;
    const timer = setTimeout(() => {
      announced.add(message);
      if (content.current) content.current.textContent = children;
    }, pause);
    return () => clearTimeout(timer);
  }, [message, children]);
  return <span ref={region} className={styles.text} role={role} lang={lang} />;
}
