import { useLayoutEffect, useMemo, useState } from 'react';
import type { BehaviorSubject } from 'rxjs';
import { wakeUps } from '../async/wakeUps';
import type { CustomState } from './customState';
import { useValue } from './useHolder';

/** Data of the broker that a service loads. */
export interface Query<Value> {
  readonly states: BehaviorSubject<CustomState<Value>>;
  /** Never rejects: a failure is part of `states`. */
  readonly load: () => Promise<void>;
}

/**
 * State of a query for `StateView`, whose `onRetry` is `query.load`. Loads it when the component appears, and again when the user returns to
 * the app or the network may be back.
 */
export function useQuery<Value>(query: Query<Value>): CustomState<Value> {
  // Before the first frame: it must not show the failure of an earlier visit.
  useLayoutEffect(() => {
    void query.load();
    const waking = wakeUps.subscribe(() => void query.load());
    return () => waking.unsubscribe();
  }, [query]);
  const state = useValue(query.states);
  const [earlier] = useState(state.error);
  // A failure is news only to the visit in which it happened.
  const isEarlier = earlier !== undefined && state.error === earlier;
  return useMemo(() => (isEarlier ? state.copyWith() : state), [state, isEarlier]);
}
