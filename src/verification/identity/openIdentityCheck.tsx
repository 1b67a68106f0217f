import { createRoot } from 'react-dom/client';
import type { Texts } from '../../l10n/texts';
import { TextsProvider } from '../../l10n/useTexts';
import type { IdentityCheckSession } from '../model/identityCheck';
import { IdentityCheckSheet } from './IdentityCheckSheet';

/** Opens over whatever page is there, as the screens of an outside service do: the page stays as it is. */
export function openIdentityCheck(texts: Texts, { signal, ...session }: IdentityCheckSession): Promise<boolean> {
  // The client may have left while this was on its way.
  if (signal.aborted) return Promise.resolve(false);
  const place = document.body.appendChild(document.createElement('div'));
  const root = createRoot(place);
  return new Promise<boolean>((resolve) => {
    signal.addEventListener('abort', () => resolve(false));
    root.render(
      <TextsProvider texts={texts}>
        <IdentityCheckSheet {...session} onEnd={resolve} />
      </TextsProvider>,
    );
  }).finally(() => {
    root.unmount();
    place.remove();
  });
}
