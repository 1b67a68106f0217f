import { expect, it } from 'vitest';
import { localeName } from './locale';
import { LocaleChoice } from './localeChoice';
import { Texts } from './texts';

function textsWithout(...missing: string[]) {
  const fetched: string[] = [];
  const fetchCatalogue = async (name: string) => {
    fetched.push(name);
    if (missing.includes(name)) throw new Error('Offline');
    return {};
  };
  return { fetched, texts: new Texts({ fetchCatalogue, brand: 'qrv', settings: {} }) };
}

it('changes language in the order of the choices, and fetches nothing twice', async () => {
  const { fetched, texts } = textsWithout('vi');
  const holder = await LocaleChoice.start(texts, { language: 'th' });
  const seen: string[] = [];
  holder.locales.subscribe((locale) => seen.push(localeName(locale)));

  const changes = [{ language: 'ms' }, { language: 'ms' }, { language: 'vi' }, { language: 'en' }].map((locale) =>
    holder.setLocale(locale),
  );
  expect((await Promise.allSettled(changes)).map(({ status }) => status)).toEqual(['fulfilled', 'fulfilled', 'rejected', 'fulfilled']);

  expect(seen).toEqual(['th', 'ms', 'en']);
  expect(fetched).toEqual(['th', 'ms', 'vi', 'en']);
});

it('starts in English when the texts of the first language do not come', async () => {
  const { texts } = textsWithout('th');
  expect((await LocaleChoice.start(texts, { language: 'th' })).currentLocale).toEqual({ language: 'en' });
});
