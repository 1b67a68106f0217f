import { expect, it } from 'vitest';
import { silentLog as log } from '../testing/silentLog';
import { Corrections } from './corrections';
import { Texts } from './texts';

async function start(kept: Record<string, unknown>, release: () => Promise<unknown>) {
  const texts = new Texts({
    fetchCatalogue: async (name) => ({ start_signin: `${name} own`, label_next: 'own' }),
    brand: 'qrv',
    settings: {},
  });
  await texts.use({ language: 'en' });
  const store = {
    read: async <T>(key: string, read: (value: unknown) => T) => (key in kept ? read(kept[key]) : undefined),
    write: async (key: string, value: unknown) => {
      kept[key] = value;
    },
    remove: async (key: string) => {
      delete kept[key];
    },
  };
  return { texts, corrections: new Corrections({ texts, store, fetchRelease: release, log }) };
}

const settled = (): Promise<void> => new Promise((resolve) => setImmediate(resolve));

it('shows the latest release instead of the cached one, and caches it', async () => {
  const kept = { en: { start_signin: 'kept', label_next: 'withdrawn' }, th: { start_signin: 'kept in Thai' } };
  const { texts, corrections } = await start(kept, async () => ({ start_signin: 'newest' }));
  await corrections.update();
  expect([texts.text('start_signin'), texts.text('label_next')]).toEqual(['newest', 'own']);
  expect(kept.en).toEqual({ start_signin: 'newest' });

  await texts.use({ language: 'th' });
  await settled();
  expect(texts.text('start_signin')).toBe('kept in Thai');
});

it('drops the cached release when there are no corrections any more', async () => {
  const kept = { en: { start_signin: 'kept' } };
  const { texts, corrections } = await start(kept, async () => undefined);
  await settled();
  expect(texts.text('start_signin')).toBe('kept');
  await corrections.update();
  expect([texts.text('start_signin'), kept]).toEqual(['en own', {}]);
});

it.each([
  ['no corrections', async () => undefined],
  ['no answer', () => Promise.reject(new Error('Offline'))],
  ['an answer of another kind', async () => ({ start_signin: 7 })],
])('keeps its texts after %s', async (_, release) => {
  const { texts, corrections } = await start({}, release);
  await corrections.update();
  expect(texts.text('start_signin')).toBe('en own');
});
