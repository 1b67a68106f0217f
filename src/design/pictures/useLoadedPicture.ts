import { useEffect, useState } from 'react';
import { AppException } from '../../core/failures';
import { CustomState } from '../../core/state/customState';
import { useRecovery } from '../feedback/useRecovery';

const loading = CustomState.initial<string>({ isLoading: true });

/**
 * Object URL of a picture that is fetched by code. Files that are no pictures count as failures; a failed load is retried
 * when the network or the service is back. `load` is called once per function, so keep its identity between renders.
 */
export function useLoadedPicture(load: () => Promise<Blob>): readonly [CustomState<string>, retry: () => void] {
  const [state, setState] = useState(loading);
  const [attempt, setAttempt] = useState({ isQuiet: false });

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
    // Retries of the app itself leave the failure on screen.
    setState((last) => (attempt.isQuiet && last.status === 'error' ? last : loading));
    show().catch((error: unknown) => !isGone && setState(CustomState.initial<string>({ error })));
    return () => {
      isGone = true;
      if (url) URL.revokeObjectURL(url);
    };
  }, [load, attempt]);

  const { error } = state;
  useRecovery(error !== undefined, () => setAttempt({ isQuiet: true }), error instanceof AppException && error.isTransient);

  return [state, () => setAttempt({ isQuiet: false })];
}
