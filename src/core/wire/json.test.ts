import { afterEach, expect, it, vi } from 'vitest';
import { Logger } from '../log/logger';
import { logCastsTo, partialList, readableList, required } from './json';

const write = vi.fn();
afterEach(() => logCastsTo(undefined));

const read = (value: unknown) => ({ id: required(required(value, 'map', 'trade').id, 'int', 'id') });

it('leaves out unreadable records, and logs once which field was wrong', () => {
  logCastsTo(new Logger('core', 'extended', [{ write }]));
  for (let times = 0; times < 2; times++) {
    const list = partialList([{ id: 1 }, { id: 'two' }, null, { id: 3 }, { id: 1 }], read, 'orders');
    expect([[...list], list.failures?.length]).toEqual([[{ id: 1 }, { id: 3 }], 1]);
  }
  expect(write).toHaveBeenCalledOnce();
  expect(write.mock.calls[0]?.[0]).toMatchObject({
    message: 'A record of orders is left out',
    error: expect.stringContaining('method = id'),
  });
});

it('takes a list without any readable record for another format', () => {
  expect(readableList([], read)).toEqual([]);
  expect(() => readableList([{ id: 'one' }], read)).toThrow('method = id');
});
