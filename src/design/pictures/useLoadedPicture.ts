import { useEffect, useReducer, useState } from 'react';
import { CustomState } from '../../core/state/customState';
import { useRecovery } from '../feedback/useRecovery';

const loading = CustomState.initial<string>({ isLoading: true });

/**
 * Object URL of a picture that is fetched by code. Files that are no pictures count as failures; a failed load is retried
 * when the network is back. `load` is called once per function, so keep its identity between renders.
 */
export function useLoadedPicture(load: () => Promise<Blob>): readonly [CustomState<string>, retry: () => void] {
  const [state, setState] = useState(loading);
  const [attempt, retry] = useReducer((count: number) => count + 1, 0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt asks anew
  useEffect(() => {
    let isGone = false;
    let url: string | undefined;
    const show = async (): Promise<void> => {
      const picture = await load();
      if (isGone) return;
      url = URL.createObjectURL(picture);
      const image = new Image();
      image.src = url;
      await image.decode();
      if (!isGone) setState(CustomState.initial({ data: url }));
    };
    setState(loading);
    show().catch((error: unknown) => !isGone && setState(CustomState.initial<string>({ error })));
    return () => {
      isGone = true;
      if (url) URL.revokeObjectURL(url);
    };
  }, [load, attempt]);

  useRecovery(state.status === 'error', retry);

  return [state, retry];
}
