import { createContext, type ReactNode, useContext, useMemo } from 'react';
import type { L10NMessage } from '../app/core/failures';
import { useValue } from '../app/core/useHolder';
import type { AppLocale } from './locale';
import type { Texts, Translate } from './texts';

interface TextsInUse {
  /** New with every change of language, so that whatever depends on it is made anew. */
  readonly t: Translate;
  readonly message: (message: L10NMessage) => string;
  readonly locale: AppLocale;
}

const TextsContext = createContext<TextsInUse | undefined>(undefined);

export function TextsProvider({ texts, children }: { readonly texts: Texts; readonly children: ReactNode }) {
  const locale = useValue(texts.locale);
  const inUse = useMemo<TextsInUse>(
    () => ({ t: (key, ...args) => texts.text(key, ...args), message: (message) => texts.message(message), locale }),
    [texts, locale],
  );
  return <TextsContext value={inUse}>{children}</TextsContext>;
}

/** Every component that shows texts, amounts or dates calls this: it renders anew when the language changes. */
export function useTexts(): TextsInUse {
  const texts = useContext(TextsContext);
  if (!texts) throw new Error('No texts above this component');
  return texts;
}
