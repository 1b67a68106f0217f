import { Big } from 'big.js';
import { Faults } from '../faults';
import type { SandboxSettings } from '../settings';
import type { TradingAccount } from './accounts';
import { Market } from './market';

/** A Monday; all markets except shares are open. */
export const monday = '2026-03-02T09:30:00Z';

/** A market with a clock that only the test moves. */
export function marketAt(time: string, settings: Partial<SandboxSettings> = {}) {
  const clock = { time: Date.parse(time), now: () => clock.time };
  const faults = new Faults(clock);
  const market = new Market({ seed: 1, alwaysOpen: false, speed: 1, ...settings }, clock, faults);
  return { clock, faults, market };
}

export function newAccount(market: Market, balance = '2500.00', leverage = 200): TradingAccount {
  return market.ledger.open({ clientId: 'c', live: false, type: 'ecn', leverage, balance: new Big(balance) });
}

/** Arguments for buying 0.1 lots. */
export const purchase = { OrderType: 'BUY', Symbol: 'EURUSD', Volume: 0.1, Price: 0, StopLoss: 0, TakeProfit: 0, Comment: '' };
