// @vitest-environment happy-dom
import { act } from 'react';
import { BehaviorSubject } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { accountServices } from '../../testing/accountServices';
import { FakeTradingHub, trade } from '../../testing/fakeTradingHub';
import { showPage } from '../../testing/showPage';
import { silentLog as silent } from '../../testing/silentLog';
import { HistoryStore } from '../model/historyStore';
import { readCategory, type SymbolCategory } from '../model/symbols/symbol';
import { SymbolsService } from '../model/symbols/symbolsService';
import { HistoryTab } from './HistoryTab';

test('renders thousands of trades in portions, and keeps those that are shown when another one is closed', async () => {
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame'] });
  const hub = new FakeTradingHub();
  const closedAt = (id: number, day: number) => trade({ id, state: 'closedNormal', closeTime: new Date(2026, 2, day, 10, 0, id % 60) });
  hub.history = Array.from({ length: 200 }, (_, index) => closedAt(index + 1, 1 + (index % 20)));
  const history = new HistoryStore(hub, silent);
  const categories = new BehaviorSubject<readonly SymbolCategory[]>([]);
  const leave = await showPage(
    <HistoryTab onOpen={() => undefined} />,
    accountServices([HistoryStore, history], [SymbolsService, { categories }]),
  );
  const rows = () => document.querySelectorAll('section button').length;
  const frame = () => act(async () => void vi.advanceTimersToNextFrame());
  expect(rows()).toBe(60);
  await frame();
  expect(rows()).toBe(180);
  for (let count = 0; count < 2; count++) await frame();
  const sections = [...document.querySelectorAll('section')];
  act(() => hub.events.next({ type: 'orderDeleted', accountId: 'A', order: closedAt(201, 20) }));
  expect(rows()).toBe(201);
  expect([...document.querySelectorAll('section')]).toEqual(sections);
  leave();
  vi.useRealTimers();
});

test('shows the icon of an instrument when the list of instruments arrives later', async () => {
  const hub = new FakeTradingHub();
  hub.history = [trade({ symbol: 'AAPL', state: 'closedNormal', closeTime: new Date('2026-03-02T10:00:00Z') })];
  const history = new HistoryStore(hub, silent);
  const categories = new BehaviorSubject<readonly SymbolCategory[]>([]);
  const leave = await showPage(
    <HistoryTab onOpen={() => undefined} />,
    accountServices([HistoryStore, history], [SymbolsService, { categories }]),
  );
  expect(document.body.textContent).toContain('AAPL');

  const symbol = { id: 1, symbolName: 'AAPL', localization: {}, swapLong: '0', swapShort: '0', iconUrl: 'https://icons.test/aapl.png' };
  act(() => categories.next([readCategory({ id: 1, localization: {}, symbols: [symbol] })]));
  expect(document.querySelector('img')?.src).toBe('https://icons.test/aapl.png');
  leave();
});
