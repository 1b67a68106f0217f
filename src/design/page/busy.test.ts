import { expect, test } from 'vitest';
import { busy } from './busy';

test('the overlay stays until the last task has ended', async () => {
  const end = busy.start();
  await expect(busy.during(() => Promise.reject(new Error('refused')))).rejects.toThrow('refused');
  expect(busy.layers.value).toEqual({ page: 1, app: 0 });
  end();
  end();
  expect(busy.layers.value).toEqual({ page: 0, app: 0 });
});

test('a task that hangs does not block the next page', () => {
  const end = busy.start();
  busy.leavePage();
  expect(busy.layers.value.page).toBe(0);
  const next = busy.start();
  end();
  expect(busy.layers.value.page).toBe(1);
  next();
  expect(busy.layers.value.page).toBe(0);
});
