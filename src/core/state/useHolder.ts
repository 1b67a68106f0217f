import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import type { CustomState } from './customState';

/** Creates a state holder with the component and disposes it with the component. */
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

interface Stream {
  subscribe(onChange: () => void): { unsubscribe(): void };
}

/** Result of `read`, updated on every event of the stream. */
export function useLatest<Value>(stream: Stream, read: () => Value): Value {
  const subscribe = useCallback(
    (onChange: () => void) => {
      const subscription = stream.subscribe(onChange);
      return () => subscription.unsubscribe();
    },
    [stream],
  );
  return useSyncExternalStore(subscribe, read);
}

interface Holding<Data> {
  readonly state: CustomState<Data>;
  readonly states: Stream;
}

export const useHolderState = <Data>(holder: Holding<Data>): CustomState<Data> => useLatest(holder.states, () => holder.state);

/** Current value of a stream that always has one. */
export const useValue = <Value>(source: Stream & { readonly value: Value }): Value => useLatest(source, () => source.value);
