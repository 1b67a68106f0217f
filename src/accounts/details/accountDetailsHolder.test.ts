import { BehaviorSubject } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { silentLog } from '../../testing/silentLog';
import { testAccount } from '../../testing/testAccount';
import { AccountDetailsHolder } from './accountDetailsHolder';

const account = testAccount({ serverName: 'QRV & Co #1' });

function open({ url = 'https://broker.example/trading/' } = {}) {
  const isVisible$ = new BehaviorSubject(true);
  const [openPage, openApp, openStore] = [vi.fn(), vi.fn(), vi.fn()];
  const client = { send: async <T>(_: unknown, read: (json: unknown) => T) => read({ url }) };
  const log = silentLog;
  const holder = new AccountDetailsHolder({ account, client, openPage, openApp, openStore, isVisible$, log });
  return { holder, openPage, openApp, openStore, isVisible$ };
}

afterEach(() => void vi.useRealTimers());

it.each([
  ['its store page where it does not come up', false, 1],
  ['nothing more where it does, also if the user is back soon', true, 0],
])('opens the trading app for the account once, and %s', async (_, isInstalled, times) => {
  vi.useFakeTimers();
  const { holder, openApp, openStore, isVisible$ } = open();
  const launches = [holder.add({ type: 'LaunchTradingAppEvent' }), holder.add({ type: 'LaunchTradingAppEvent' })];
  if (isInstalled) for (const isVisible of [false, true]) isVisible$.next(isVisible);
  await vi.advanceTimersByTimeAsync(1500);
  await Promise.all(launches);
  expect(openApp.mock.calls).toEqual([['metatrader4://account?login=500001&server=QRV%20%26%20Co%20%231']]);
  expect(openStore).toHaveBeenCalledTimes(times);
});

it('opens the page for a new trading password, and only http(s) URLs', async () => {
  const { holder, openPage } = open();
  await holder.add({ type: 'ChangeTradingPasswordEvent' });
  expect(openPage.mock.calls).toEqual([['https://broker.example/trading/reset-mt4-password/live/500001']]);
  for (const url of ['javascript:alert(1)//', '']) {
    const refused = open({ url });
    await refused.holder.add({ type: 'ChangeTradingPasswordEvent' });
    expect(refused.openPage).not.toHaveBeenCalled();
    expect(refused.holder.state.error).toBeDefined();
  }
});
