import { useCallback, useEffect, useState } from 'react';
import { fetchCode } from '../async/fetchCode';
import { CustomState } from './customState';

/** Loads a part of the page's code as a state. If it fails, the rest of the page keeps working, and the user can retry. */
export function useCode<Code>(load: () => Promise<Code>): readonly [CustomState<Code>, retry: () => void] {
  const [state, setState] = useState(() => CustomState.initial<Code>({ isLoading: true }));
  const ask = useCallback(() => {
    setState(CustomState.initial<Code>({ isLoading: true }));
    fetchCode(load).then(
      (data) => setState(CustomState.initial({ data })),
      (error: unknown) => setState(CustomState.initial<Code>({ error })),
    );
  }, [load]);
  useEffect(ask, [ask]);
  return [state, ask];
}
