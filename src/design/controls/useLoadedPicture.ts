import { useEffect, useState } from 'react';

/**
 * The address of a picture that needs more than one: `undefined` while it is fetched, `null` when it cannot be had.
 * `load` is called once for each function: keep it the same between renders.
 */
export function useLoadedPicture(load: () => Promise<Blob>): string | null | undefined {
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

  return url;
}
