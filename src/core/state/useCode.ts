import { useCallback, useEffect, useState } from 'react';
import { fetchCode } from '../async/fetchCode';
import { CustomState } from './customState';

/** Code that comes after its page, as a state: a part that cannot be had takes nothing else with it, and can be asked for again. */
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
