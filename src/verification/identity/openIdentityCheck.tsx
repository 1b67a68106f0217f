import { createRoot } from 'react-dom/client';
import type { Texts } from '../../l10n/texts';
import { TextsProvider } from '../../l10n/useTexts';
import type { IdentityCheckSession } from '../model/identityCheck';
import { IdentityCheckLayer } from './IdentityCheckLayer';

/** Opens above any page. The page below keeps its state. */
export function openIdentityCheck(texts: Texts, address: string, { signal, left, ...session }: IdentityCheckSession): Promise<boolean> {
  // The code has just been loaded, and the user may have gone.
  if (signal.aborted || left.aborted) return Promise.resolve(false);
  const place = document.body.appendChild(document.createElement('div'));
  const root = createRoot(place);
  return new Promise<boolean>((resolve) => {
    // Also when a notification opens another page, which the check would cover.
    for (const end of [signal, left]) end.addEventListener('abort', () => resolve(false));
    root.render(
      <TextsProvider texts={texts}>
        <IdentityCheckLayer {...session} address={address} onEnd={resolve} />
      </TextsProvider>,
    );
  }).finally(() => {
    root.unmount();
    place.remove();
  });
}
