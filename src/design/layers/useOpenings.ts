import { useState } from 'react';

/** Number of times a sheet was opened. Used as the `key` of its content, it gives each opening a new form. */
export function useOpenings(isOpen: boolean): number {
  const [last, setLast] = useState({ isOpen, count: 0 });
  if (last.isOpen !== isOpen) setLast({ isOpen, count: last.count + (isOpen ? 1 : 0) });
  return last.count;
}
