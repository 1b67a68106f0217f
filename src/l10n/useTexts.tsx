import { createContext, type ReactNode, useContext } from 'react';
import { useValue } from '../core/state/useHolder';
import type { Texts, TextsInUse } from './texts';

const TextsContext = createContext<TextsInUse | undefined>(undefined);

export function TextsProvider({ texts, children }: { readonly texts: Texts; readonly children: ReactNode }) {
  const inUse = useValue(texts.inUse);
  return <TextsContext value={inUse}>{children}</TextsContext>;
}

/** For every component that shows texts, amounts or dates: it renders again when the language changes. */
export function useTexts(): TextsInUse {
  const texts = useContext(TextsContext);
  if (!texts) throw new Error('No texts above this component');
  return texts;
}
