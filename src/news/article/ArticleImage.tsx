import { useState } from 'react';
import { isWebAddress } from '../../core/routing/isWebAddress';
import { useTexts } from '../../l10n/useTexts';
import { useFailures } from '../pieces/useFailures';
import styles from './ArticleImage.module.css';

interface Props {
  readonly src: string;
  readonly alt: string;
  /** Width and height from the article, to reserve the space. */
  readonly size: readonly number[];
  readonly placeholder: string;
  /** Undefined if the picture is inside a link. */
  readonly onEnlarge: (() => void) | undefined;
}

export function ArticleImage({ src, alt, size: [width, height], placeholder, onEnlarge }: Props) {
  const { t } = useTexts();
  const [failures, fail] = useFailures();
  const [isLoaded, setLoaded] = useState(false);
  const state = !isWebAddress(src) || failures > 0 ? 'failed' : isLoaded ? 'loaded' : 'loading';
  const aspectRatio = width && height ? `${width} / ${height}` : state === 'loading' ? '600 / 404' : undefined;
  const image = (
    <img
      className={styles.image}
      data-state={state}
      style={{ aspectRatio }}
      src={state === 'failed' ? placeholder : src}
      alt={alt}
      loading="lazy"
      onLoad={() => setLoaded(true)}
      onError={fail}
    />
  );
  if (!onEnlarge || state === 'failed') return image;
  return (
    <button type="button" className={styles.button} aria-label={alt || t('label_enlarge_picture')} onClick={onEnlarge}>
      {image}
    </button>
  );
}
