import type { ReactNode } from 'react';
import { Skeleton } from '../controls/Skeleton';
import { useLoadedPicture } from './useLoadedPicture';

interface Props {
  /** Called once per function, so keep its identity between renders. */
  readonly load: () => Promise<Blob>;
  readonly width: number | string;
  readonly height: number | string;
  /** Shown if the picture cannot be loaded. */
  readonly fallback: ReactNode | ((failure: unknown, retry: () => void) => ReactNode);
  readonly radius?: number | undefined;
}

/** A picture that is fetched by code, because it needs a token. */
export function LoadedImage({ load, width, height, fallback, radius = 0 }: Props) {
  const [state, retry] = useLoadedPicture(load);
  return state.when<ReactNode>({
    loading: () => <Skeleton width={width} height={height} radius={radius} />,
    empty: () => null,
    data: (url) => <img src={url} alt="" style={{ width, height, objectFit: 'cover', borderRadius: radius }} />,
    error: (failure) => (typeof fallback === 'function' ? fallback(failure, retry) : fallback),
  });
}
