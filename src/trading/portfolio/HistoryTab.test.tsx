// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { BehaviorSubject } from 'rxjs';
import { expect, test, vi } from 'vitest';
import english from '../../l10n/messages/en.json';
import { Texts } from '../../l10n/texts';
import { TextsProvider } from '../../l10n/useTexts';
import { FakeTradingHub, trade } from '../../testing/fakeTradingHub';
import { silentLog as silent } from '../../testing/silentLog';
import { HistoryStore } from '../model/historyStore';
import { readCategory, type SymbolCategory } from '../model/symbol';
import { HistoryTab } from './HistoryTab';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('shows the picture of an instrument although the list of instruments comes later', async () => {
  const texts = new Texts({ fetchCatalogue: async () => english, brand: 'qrv', settings: {} });
  await texts.use({ language: 'en' });
  const hub = new FakeTradingHub();
  hub.history = [trade({ symbol: 'US500', state: 'closedNormal', closeTime: new Date('2026-03-02T10:00:00Z') })];
  const history = new HistoryStore(hub, silent);
  const categories = new BehaviorSubject<readonly SymbolCategory[]>([]);
  const look = { currencySign: '$', isShown: true };
  const onOpen = () => undefined;
  await act(async () =>
    createRoot(document.body).render(
      <TextsProvider texts={texts}>
        <HistoryTab history={history} symbols={{ categories }} look={look} onOpen={onOpen} />
      </TextsProvider>,
    ),
  );
  expect(document.body.textContent).toContain('US500');

  const symbol = { id: 1, symbolName: 'US500', localization: {}, swapLong: '0', swapShort: '0', iconUrl: 'https://icons.test/us500.png' };
  act(() => categories.next([readCategory({ id: 1, localization: {}, symbols: [symbol] })]));
  expect(document.querySelector('img')?.src).toBe('https://icons.test/us500.png');
});
