import { useCallback, useEffect, useState } from 'react';
import { CustomState } from './customState';
import { AppException } from './failures';

const message = { l10NKey: 'check_connection_and_try_again', defaultValue: 'Please check your connection and try again' };

/** Code that comes after its page, as a state: a part that cannot be had takes nothing else with it, and can be asked for again. */
export function useCode<Code>(load: () => Promise<Code>): readonly [CustomState<Code>, retry: () => void] {
  const [state, setState] = useState(() => CustomState.initial<Code>({ isLoading: true }));
  const ask = useCallback(() => {
    setState(CustomState.initial<Code>({ isLoading: true }));
    load().then(
      (data) => setState(CustomState.initial({ data })),
      (cause: unknown) => setState(CustomState.initial<Code>({ error: new AppException({ message, cause }) })),
    );
  }, [load]);
  useEffect(ask, [ask]);
  return [state, ask];
}
