import { expect, it } from 'vitest';
import { silent } from '../../testing/fakeTradingHub';
import { OneTap } from './oneTap';

const storeWith = (entry: unknown) => {
  const store = { entry };
  return {
    read: async <T>(_: string, read: (value: unknown) => T) => read(store.entry),
    write: async (_: string, value: unknown) => {
      store.entry = value;
    },
  };
};

it('remembers the accounts, and starts with none when the entry is broken', async () => {
  const store = storeWith('{ no list');
  const broken = new OneTap(store, silent);
  await broken.load();
  expect([...broken.current.value]).toEqual([]);
  await broken.switch('1001', true);
  await broken.switch('2001', true);
  await broken.switch('1001', false);
  const next = new OneTap(store, silent);
  await next.load();
  expect([...next.current.value]).toEqual(['2001']);
});
