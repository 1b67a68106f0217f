import { type SyntheticEvent, useState } from 'react';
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

/** Wider pictures fill the page; these keep their size and their place in the line. */
const smallWidth = 160;
/** Invisible pictures that count readers. */
const trackingWidth = 2;

export function ArticleImage({ src, alt, size: [width = 0, height = 0], placeholder, onEnlarge }: Props) {
  const { t } = useTexts();
  const [failures, fail] = useFailures();
  const [loadedWidth, setLoadedWidth] = useState(0);
  const ownWidth = width || loadedWidth;
  if (ownWidth > 0 && ownWidth <= trackingWidth) return null;

  const state = !isWebAddress(src) || failures > 0 ? 'failed' : loadedWidth > 0 ? 'loaded' : 'loading';
  const isSmall = ownWidth > 0 && ownWidth <= smallWidth;
  // The article's figures only reserve the space: a loaded picture keeps its own proportions.
  const aspectRatio = width && height ? `auto ${width} / ${height}` : state === 'loading' ? 'auto 600 / 404' : undefined;
  const image = (
    <img
      className={styles.image}
      data-state={state}
      data-small={isSmall || undefined}
      style={{ aspectRatio, width: isSmall ? ownWidth : undefined }}
      src={state === 'failed' ? placeholder : src}
      alt={alt}
      loading="lazy"
      onLoad={({ currentTarget }: SyntheticEvent<HTMLImageElement>) => setLoadedWidth(currentTarget.naturalWidth || smallWidth + 1)}
      onError={fail}
    />
  );
  const isWorthEnlarging = !isSmall || loadedWidth > ownWidth;
  if (!onEnlarge || state === 'failed' || !isWorthEnlarging) return image;
  return (
    <button
      type="button"
      className={styles.button}
      data-small={isSmall || undefined}
      aria-label={alt || t('label_enlarge_picture')}
      onClick={onEnlarge}
    >
      {image}
    </button>
  );
}
