// @vitest-environment happy-dom
import { act } from 'react';
import { BehaviorSubject } from 'rxjs';
import { expect, test } from 'vitest';
import { accountServices } from '../../testing/accountServices';
import { FakeTradingHub, trade } from '../../testing/fakeTradingHub';
import { showPage } from '../../testing/showPage';
import { silentLog as silent } from '../../testing/silentLog';
import { HistoryStore } from '../model/historyStore';
import { readCategory, type SymbolCategory } from '../model/symbols/symbol';
import { SymbolsService } from '../model/symbols/symbolsService';
import { HistoryTab } from './HistoryTab';

test('shows the icon of an instrument when the list of instruments arrives later', async () => {
  const hub = new FakeTradingHub();
  hub.history = [trade({ symbol: 'AAPL', state: 'closedNormal', closeTime: new Date('2026-03-02T10:00:00Z') })];
  const history = new HistoryStore(hub, silent);
  const categories = new BehaviorSubject<readonly SymbolCategory[]>([]);
  await showPage(<HistoryTab onOpen={() => undefined} />, accountServices([HistoryStore, history], [SymbolsService, { categories }]));
  expect(document.body.textContent).toContain('AAPL');

  const symbol = { id: 1, symbolName: 'AAPL', localization: {}, swapLong: '0', swapShort: '0', iconUrl: 'https://icons.test/aapl.png' };
  act(() => categories.next([readCategory({ id: 1, localization: {}, symbols: [symbol] })]));
  expect(document.querySelector('img')?.src).toBe('https://icons.test/aapl.png');
});
