/*
 * Frames specimens under a heading that also gives the section its id, so 'Cards and rows' can be
 * linked as #cards-and-rows.
 */
import type { ReactNode } from 'react';
import styles from './GalleryPage.module.css';

interface Props {
  readonly title: string;
  readonly children: ReactNode;
}

export function Specimens({ title, children }: Props) {
  return (
    <section className={styles.specimens} id={title.toLowerCase().replace(/\W+/g, '-')}>
      <h2 className={styles.name}>{title}</h2>
      {children}
    </section>
  );
}
