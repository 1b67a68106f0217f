import { expect, it } from 'vitest';
import { decimal } from '../../core/decimal';
import { trade } from '../../testing/fakeTradingHub';
import { doneText } from './orderTexts';

it.each([
  ['all of it was closed', undefined, 'trade_close_successfully'],
  ['the broker has closed less', '0.08', 'trade_partly_closed EURUSD 0.02 0.08'],
  ['another device has closed more', '0.05', 'trade_partly_closed EURUSD 0.04 0.05'],
])('names what was closed of a trade and what is still open, after %s', (_, left, text) => {
  const request = { type: 'close', symbol: 'EURUSD', orderId: 5, volume: decimal('0.1'), rest: decimal('0.06') } as const;
  const order = left === undefined ? undefined : trade({ id: 5, volume: left });
  const t = (key: string, ...args: readonly object[]) => [key, ...args.flatMap(Object.values)].join(' ');
  expect(doneText(request, { isDone: true, orderId: 5, order }, t)).toBe(text);
});
