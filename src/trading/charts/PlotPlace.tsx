import { useLayoutEffect, useRef } from 'react';
import styles from './PlotPlace.module.css';

/** Current position of the chart. The canvas moves as it is, so that zoom and scroll position are kept. */
export function PlotPlace({ host }: { readonly host: HTMLElement }) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    host.classList.add(styles.host ?? '');
    place.current?.append(host);
  }, [host]);
  return <div ref={place} className={styles.place} />;
}
