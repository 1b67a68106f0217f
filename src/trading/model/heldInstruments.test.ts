import { BehaviorSubject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { TradingAccount } from '../../accounts/model/account';
import { CustomState } from '../../core/state/customState';
import { trade } from '../../testing/fakeTradingHub';
import { memoryStore } from '../../testing/memoryStore';
import { silentLog } from '../../testing/silentLog';
import { testAccount } from '../../testing/testAccount';
import { HeldInstruments } from './heldInstruments';
import { type Portfolio, updatePortfolio } from './portfolio';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const store = memoryStore();

async function start(account: object) {
  const orders = { states: new BehaviorSubject(CustomState.initial<Portfolio>()) };
  const active = new BehaviorSubject<TradingAccount | undefined>(testAccount(account));
  const held = new HeldInstruments({ accounts: { active }, orders, store, log: silentLog });
  await vi.advanceTimersByTimeAsync(0);
  const arrive = (...symbols: string[]): void => {
    const records = symbols.map((symbol, index) => trade({ id: index, symbol }));
    orders.states.next(CustomState.initial({ data: updatePortfolio(undefined, active.value?.id ?? '', records) }));
  };
  return { current: () => held.current.value?.trades, arrive };
}

it('knows at once what an account without trades holds, and waits for trades of which the device knows nothing', async () => {
  expect((await start({ id: 'A', equity: '100', freeMargin: '100' })).current()).toEqual({});

  const trader = { id: 'B', equity: '100', freeMargin: '90' };
  const first = await start(trader);
  expect(first.current()).toBeUndefined();
  first.arrive('EURUSD', 'EURUSD');
  expect(first.current()).toEqual({ EURUSD: 2 });

  const next = await start(trader);
  expect(next.current(), 'after a restart').toEqual({ EURUSD: 2 });
  next.arrive();
  expect(next.current(), 'closed elsewhere').toEqual({});

  const offline = await start(trader);
  await vi.advanceTimersByTimeAsync(1500);
  expect(offline.current()).toEqual({});
});
