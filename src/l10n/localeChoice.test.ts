import { NEVER, Subject } from 'rxjs';
import { expect, it } from 'vitest';
import { localeName } from './locale';
import { LocaleChoice } from './localeChoice';
import { Texts } from './texts';

function textsWithout(missing: readonly string[]) {
  const fetched: string[] = [];
  const fetchCatalogue = async (name: string) => {
    fetched.push(name);
    if (missing.includes(name)) throw new Error('Offline');
    return {};
  };
  return { fetched, texts: new Texts({ fetchCatalogue, brand: 'qrv', settings: {} }) };
}

it('applies languages in the order of the choices, and loads each once', async () => {
  const { fetched, texts } = textsWithout(['vi']);
  const holder = await LocaleChoice.start(texts, { language: 'th' }, NEVER);
  const seen: string[] = [];
  holder.locales.subscribe((locale) => seen.push(localeName(locale)));

  const changes = [{ language: 'ms' }, { language: 'ms' }, { language: 'vi' }, { language: 'en' }].map((locale) =>
    holder.setLocale(locale),
  );
  expect((await Promise.allSettled(changes)).map(({ status }) => status)).toEqual(['fulfilled', 'fulfilled', 'rejected', 'fulfilled']);

  expect(seen).toEqual(['th', 'ms', 'en']);
  expect(fetched).toEqual(['th', 'ms', 'vi', 'en']);
});

it('retries the first texts after a short connection loss', async () => {
  const missing = ['th', 'en'];
  const { texts } = textsWithout(missing);
  setTimeout(() => missing.pop(), 100);
  expect((await LocaleChoice.start(texts, { language: 'th' }, NEVER)).currentLocale.language).toBe('en');
});

it('falls back to English or the previous language until the texts are loaded', async () => {
  const missing = ['th'];
  const { texts } = textsWithout(missing);
  const wakeUps = new Subject<void>();
  const choice = await LocaleChoice.start(texts, { language: 'th' }, wakeUps);
  const speaks = (language: string) => expect.poll(() => choice.currentLocale.language).toBe(language);
  await speaks('en');
  missing.pop();
  wakeUps.next();
  await speaks('th');

  missing.push('vi');
  await expect(choice.setLocale({ language: 'vi' })).rejects.toThrow('check your connection');
  await choice.setLocale({ language: 'ms' });
  missing.pop();
  wakeUps.next();
  await choice.setLocale({ language: 'ms' });
  await speaks('ms');
});
