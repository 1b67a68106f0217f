import { useState } from 'react';
import { Logo } from '../../design/icons/Logo';
import type { NewsMedia } from '../model/newsPost';
import styles from './NewsPicture.module.css';
import { picturesFor } from './picturesFor';
import { useFailures } from './useFailures';

interface Props {
  readonly media: readonly NewsMedia[];
  /** As wide as it is shown. */
  readonly width: number;
}

/** The picture of a post. It fills its box, whose place is there before it; without one the brand's letter stands there. */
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
          // One that the browser has already is there with the page.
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
