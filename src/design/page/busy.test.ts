import { expect, test } from 'vitest';
import { busy } from './busy';

test('the cover stays until the last work has ended, however it ends', async () => {
  const end = busy.start();
  await expect(busy.during(() => Promise.reject(new Error('refused')))).rejects.toThrow('refused');
  expect(busy.layers.value).toEqual({ page: 1, app: 0 });
  end();
  end();
  expect(busy.layers.value).toEqual({ page: 0, app: 0 });
});

test('work that hangs covers no page after its own', () => {
  const end = busy.start();
  busy.leavePage();
  expect(busy.layers.value.page).toBe(0);
  const next = busy.start();
  end();
  expect(busy.layers.value.page).toBe(1);
  next();
  expect(busy.layers.value.page).toBe(0);
});
