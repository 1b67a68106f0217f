import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { vi } from 'vitest';
import { Container } from '../core/container';
import { Services } from '../core/services';
import english from '../l10n/messages/en.json';
import { Texts } from '../l10n/texts';
import { TextsProvider } from '../l10n/useTexts';

/** Renders a page as the app would, in English. Returns a function that removes it. */
export async function showPage(page: ReactNode, container = new Container()): Promise<() => void> {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const texts = new Texts({ fetchCatalogue: async () => english, brand: 'qrv', settings: {} });
  await texts.use({ language: 'en' });
  const root = createRoot(document.body);
  await act(async () =>
    root.render(
      <Services container={container}>
        <TextsProvider texts={texts}>{page}</TextsProvider>
      </Services>,
    ),
  );
  return () => act(() => root.unmount());
}
