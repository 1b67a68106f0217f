import { useState } from 'react';
import { Logo } from '../../design/icons/Logo';
import type { NewsMedia } from '../model/newsPost';
import styles from './NewsPicture.module.css';
import { picturesFor } from './picturesFor';
import { useFailures } from './useFailures';

interface Props {
  readonly media: readonly NewsMedia[];
  /** Displayed width. */
  readonly width: number;
}

/** Picture of an article in a box of fixed size. Without one it shows the brand's letter. */
export function NewsPicture({ media, width }: Props) {
  const [failures, fail] = useFailures();
  const [isLoaded, setLoaded] = useState(false);
  const url = picturesFor(media, width * devicePixelRatio)[failures];
  return (
    <span className={styles.picture} data-loaded={isLoaded || undefined}>
      {url === undefined ? (
        <span className={styles.letter} aria-hidden="true">
          <Logo isShort height={32} color="currentColor" />
        </span>
      ) : (
        <img
          key={url}
          // A cached picture is shown without a transition.
          ref={(image) => {
            if (image?.complete && image.naturalWidth > 0) setLoaded(true);
          }}
          src={url}
          alt=""
          loading="lazy"
          onLoad={() => setLoaded(true)}
          onError={fail}
        />
      )}
    </span>
  );
}
