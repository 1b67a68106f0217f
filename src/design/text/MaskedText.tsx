import type { TextsInUse } from '../../l10n/texts';
import { useTexts } from '../../l10n/useTexts';
import { SpokenText } from './SpokenText';

/** A hidden amount with its currency. The sign before it says whether money was won or lost. */
const masked = /[^\s：+−-]*\*{4}\S*/g;

export const isMasked = (text: string): boolean => text.includes('****');

/** For screen readers: says that an amount is hidden, in place of the stars. */
export const spokenText = (text: string, { t }: Pick<TextsInUse, 't'>): string => text.replace(masked, t('label_amount_hidden'));

/** A text in which amounts may be hidden: screen readers say so in place of the stars. */
export function MaskedText({ children }: { readonly children: string }) {
  const texts = useTexts();
  if (!isMasked(children)) return children;
  return (
    <>
      <span aria-hidden="true">{children}</span>
      <SpokenText>{spokenText(children, texts)}</SpokenText>
    </>
  );
}
