import { expect, it } from 'vitest';
import { memoryStore } from '../../testing/memoryStore';
import { silentLog as silent } from '../../testing/silentLog';
import { OneTap } from './oneTap';

it('remembers the accounts, and starts without any if the entry is corrupt', async () => {
  const store = memoryStore(new Map([['one_tap', '{ no list']]));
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
