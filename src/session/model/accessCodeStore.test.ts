import { expect, it } from 'vitest';
import { silentLog as log } from '../../testing/silentLog';
import { AccessCodeStore, accessCodeKey } from './accessCodeStore';
import { newSealKey, seal, unseal } from './sealed';
import { SecretStore } from './secretStore';

it('gives the key of the secrets only for the right code, and only on this device', async () => {
  const disk = new Map<string, string>();
  const store = new SecretStore(
    {
      read: async (key) => disk.get(key),
      write: async (key, value) => void disk.set(key, value),
      remove: async (key) => void disk.delete(key),
    },
    log,
  );
  const device = (own: number) => ({
    sign: async (secret: Uint8Array) => Uint8Array.from(secret, (byte) => byte ^ own),
    canSignAgain: async () => true,
  });
  const codes = new AccessCodeStore(store, device(1));
  expect(await codes.open('')).toBeUndefined();

  const key = newSealKey();
  await codes.set('123456', key, () => true);
  const first = disk.get(accessCodeKey) ?? '';
  expect(JSON.parse(first)).toEqual({
    v: 2,
    iterations: 600_000,
    salt: expect.stringMatching(/^.{24}$/),
    key: expect.any(String),
    setAt: expect.any(Number),
  });
  expect(first).not.toContain('123456');
  expect(await codes.open('123456')).toEqual(key);
  expect(await codes.open('123457')).toBeUndefined();
  expect(await new AccessCodeStore(store, device(2)).open('123456')).toBeUndefined();

  await codes.set('123456', key, () => true);
  expect(disk.get(accessCodeKey)).not.toBe(first);
  await codes.set('999999', key, () => false);
  expect(await codes.open('999999')).toBeUndefined();

  const sealed = await seal('Übergabe', key);
  expect([await unseal(sealed, key), await unseal(sealed, newSealKey())]).toEqual(['Übergabe', undefined]);
});
