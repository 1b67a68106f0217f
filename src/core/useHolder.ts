import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import type { Observable } from 'rxjs';
import type { CustomState } from './customState';

/** Creates a screen's state holder with the screen and disposes it with the screen. */
export function useHolder<Holder extends { dispose(): void }>(create: () => Holder): Holder {
  const [life] = useState(() => ({ holder: create(), end: undefined as ReturnType<typeof setTimeout> | undefined }));
  useEffect(() => {
    // A remount in the same task (strict mode, hot reload) keeps the holder alive.
    clearTimeout(life.end);
    return () => {
      life.end = setTimeout(() => life.holder.dispose());
    };
  }, [life]);
  return life.holder;
}

interface Holding<Data> {
  readonly state: CustomState<Data>;
  readonly states: Observable<CustomState<Data>>;
}

export function useHolderState<Data>(holder: Holding<Data>): CustomState<Data> {
  return useSyncExternalStore(
    useCallback(
      (onChange) => {
        const subscription = holder.states.subscribe(onChange);
        return () => subscription.unsubscribe();
      },
      [holder],
    ),
    () => holder.state,
  );
}

/** The present value of a service's stream that always has one. */
export function useValue<Value>(source: { readonly value: Value; subscribe: Observable<Value>['subscribe'] }): Value {
  return useSyncExternalStore(
    useCallback(
      (onChange) => {
        const subscription = source.subscribe(onChange);
        return () => subscription.unsubscribe();
      },
      [source],
    ),
    () => source.value,
  );
}
