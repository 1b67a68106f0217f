import { useLayoutEffect, useRef } from 'react';
import styles from './PlotPlace.module.css';

/** Where the drawn chart stands at present. It moves as it is, so that zoom and place stay what they were. */
export function PlotPlace({ host }: { readonly host: HTMLElement }) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    host.classList.add(styles.host ?? '');
    place.current?.append(host);
  }, [host]);
  return <div ref={place} className={styles.place} />;
}
