import { Big } from 'big.js';
import { expect, it } from 'vitest';
import { tradeType } from './accounts';
import { marginOf, profitOf } from './figures';
import { instruments } from './instruments';
import { marketAt, monday } from './marketFixture';
import { categoriesJson } from './marketJson';
import { exchangeRate } from './rates';

it.each([
  ['bought', 'EURUSD', '0.10', '1.08422', '1.08410', '1', '1', '-1.20', '54.21'],
  ['bought', 'USDJPY', '0.10', '150.020', '150.520', '150.000', '150.520', '33.22', '50.01'],
  ['sold', 'GBPUSD', '0.20', '1.27010', '1.27150', '1', '1', '-28.00', '127.01'],
  ['bought', 'XAUUSD', '0.05', '2350.40', '2361.40', '1', '1', '55.00', '58.76'],
] as const)('%s %s, %s lots at %s, now %s', (side, name, lots, open, close, bidThen, bidNow, profit, margin) => {
  const [instrument] = instruments.filter((each) => each.name === name);
  if (!instrument) throw new Error(name);
  const trade = { type: side === 'bought' ? tradeType.buy : tradeType.sell, lots: new Big(lots), price: new Big(open) };
  const rate = (bid: string) => exchangeRate(instrument.currency, 'USD', (pair) => (pair === 'USDJPY' ? new Big(bid) : undefined));
  expect(profitOf(trade, new Big(close), instrument, rate(bidNow)).toFixed(2)).toBe(profit);
  expect(marginOf({ ...trade, rate: rate(bidThen) }, instrument, 200).toFixed(2)).toBe(margin);
});

it('the balance of every seed account is the sum of its money records and closed trades', () => {
  const { market } = marketAt(monday);
  const sums = market.ledger.accounts.map(({ id, ended }) => [
    id,
    ended.reduce((sum, { profit }) => sum.plus(profit), new Big(0)).toFixed(2),
  ]);
  const balances = { 1001: '2500.00', 2001: '10000.00', 1003: '0.00', 2003: '5000.00', 1004: '800.00', 1005: '120.00', 1006: '450.00' };
  const foreign = { 1008: '3000.00', 1009: '250000.00', 2005: '10000.00' };
  expect(Object.fromEntries(sums)).toEqual({ ...balances, 1007: '5000.00', 2004: '10000.00', ...foreign });
  expect(market.ledger.accounts.map(({ id, balance }) => [id, balance.toFixed(2)])).toEqual(sums);
});

it('keeps accounts, moved prices and switches across a restart', () => {
  const { market } = marketAt(monday);
  market.movePrice('EURUSD', { percent: -2 });
  market.sessions.force(market.instrument('GBPUSD'), { tradeMode: 1, open: false });
  const again = marketAt(monday).market;
  again.load(JSON.parse(JSON.stringify(market.save())));
  const seen = (each: typeof market) => [
    each.ledger.accounts,
    categoriesJson(each, { leverage: 200, currency: 'USD' }, ''),
    each.ledger.accounts.map((account) => each.figures(account)),
  ];
  expect(seen(again)).toEqual(seen(market));
});
