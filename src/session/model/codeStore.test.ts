import { expect, it } from 'vitest';
import { silentLog as log } from '../../testing/silentLog';
import { CodeStore, codeKey } from './codeStore';
import { SecretStore } from './secretStore';

it('stores a salted slow hash that only the right code matches', async () => {
  const disk = new Map<string, string>();
  const store = new SecretStore(
    {
      read: async (key) => disk.get(key),
      write: async (key, value) => void disk.set(key, value),
      remove: async (key) => void disk.delete(key),
    },
    log,
  );
  const codes = new CodeStore(store);
  expect(await codes.matches('')).toBe(false);

  await codes.set('123456', () => true);
  const first = disk.get(codeKey) ?? '';
  expect(JSON.parse(first)).toEqual({
    v: 1,
    iterations: 600_000,
    salt: expect.stringMatching(/^.{24}$/),
    hash: expect.stringMatching(/^.{44}$/),
  });
  expect(first).not.toContain('123456');
  expect(await codes.matches('123456')).toBe(true);
  expect(await codes.matches('123457')).toBe(false);

  await codes.set('123456', () => true);
  expect(disk.get(codeKey)).not.toBe(first);
  await codes.set('999999', () => false);
  expect(await codes.matches('999999')).toBe(false);
});
