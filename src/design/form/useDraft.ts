import { useState } from 'react';
import { drafts } from './drafts';

interface Draft<Value> {
  readonly read: () => Value | undefined;
  readonly write: (value: Value) => void;
  readonly clear: () => void;
}

/** A draft of the page that is open when the component mounts: the address changes before the old page is gone. */
export function useDraft<Value>(name: string): Draft<Value> {
  const [draft] = useState((): Draft<Value> => {
    const path = location.pathname;
    return {
      read: () => drafts.read(name, path) as Value | undefined,
      write: (value) => drafts.write(name, value, path),
      clear: () => drafts.clear(name, path),
    };
  });
  return draft;
}
