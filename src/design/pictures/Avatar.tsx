import { useCallback } from 'react';
import { Icon } from '../icons/Icon';
import styles from './Avatar.module.css';
import { LoadedImage } from './LoadedImage';

export type LoadAvatar = (id: string) => Promise<Blob>;

interface Props {
  /** Undefined if the user has no picture. */
  readonly id: string | undefined;
  readonly load: LoadAvatar;
  readonly size: number;
}

/** The user's picture. Hidden from screen readers, because the name is next to it. */
export function Avatar({ id, load, size }: Props) {
  const loadPicture = useCallback(() => load(id ?? ''), [load, id]);
  const nobody = <Icon name="profile" size={Math.round(size / 2)} />;
  return (
    <span className={styles.avatar} style={{ width: size, height: size }}>
      {id ? <LoadedImage load={loadPicture} width={size} height={size} radius={size / 2} fallback={nobody} /> : nobody}
    </span>
  );
}
