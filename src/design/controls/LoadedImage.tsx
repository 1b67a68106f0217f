import { type ReactNode, useEffect, useState } from 'react';
import { Skeleton } from './Skeleton';

interface Props {
  /** Fetches the picture, once for each function: keep it the same between renders. */
  readonly load: () => Promise<Blob>;
  readonly alt: string;
  readonly width: number;
  readonly height: number;
  /** Stands there when no picture can be had. */
  readonly fallback: ReactNode;
  readonly radius?: number | undefined;
}

/** A picture that needs more than an address: one that only its owner may fetch. */
export function LoadedImage({ load, alt, width, height, fallback, radius = 0 }: Props) {
  const [url, setUrl] = useState<string | null>();

  useEffect(() => {
    let isGone = false;
    let made: string | undefined;
    setUrl(undefined);
    load().then(
      (picture) => {
        if (isGone) return;
        made = URL.createObjectURL(picture);
        setUrl(made);
      },
      () => !isGone && setUrl(null),
    );
    return () => {
      isGone = true;
      if (made) URL.revokeObjectURL(made);
    };
  }, [load]);

  if (url === undefined) return <Skeleton width={width} height={height} radius={radius} />;
  if (url === null) return fallback;
  return (
    <img
      src={url}
      alt={alt}
      width={width}
      height={height}
      style={{ objectFit: 'cover', borderRadius: radius }}
      onError={() => setUrl(null)}
    />
  );
}
