import { readFileSync } from 'node:fs';
import { afterEach, expect, it, vi } from 'vitest';
import { memoryStore } from '../../testing/memoryStore';
import { silentLog as log } from '../../testing/silentLog';
import { Countries } from './countries';
import { readCountries, writeCountries } from './country';

const shipped: unknown = JSON.parse(readFileSync('assets/countries.json', 'utf8'));

interface World {
  readonly kept?: string;
  readonly countries?: unknown;
  readonly place?: unknown;
  readonly deviceLanguage?: string;
  /** The list of countries bundled with the app. */
  readonly own?: unknown;
}

function start({ kept, countries, place, deviceLanguage = 'en', own = shipped }: World = {}) {
  const store = new Map<string, unknown>(kept === undefined ? [] : [['countries', kept]]);
  const answers: Readonly<Record<string, unknown>> = { countries, 'geolocation/current': place };
  const service = new Countries({
    client: {
      send: async ({ path }, read) => {
        if (answers[path] === undefined) throw new Error('No answer');
        return read(await answers[path]);
      },
    },
    store: memoryStore(store),
    shipped: async () => own,
    prohibited: () => ['TR'],
    deviceLanguage,
    log,
  });
  return { service, store };
}

const bahamas = { id: 44, name: 'Bahamas', localName: 'Bahamas', isoCode: 'BS', iso3Code: 'BHS', phoneCode: '1-242', blocked: 'true' };
const zambia = { id: 894, name: 'Zambia', localName: 'Zambia', shortCode: 'ZM', longCode: 'ZMB', phoneCode: '260', isBlocked: false };

afterEach(() => vi.useRealTimers());

it('retries until the broker returns a country', async () => {
  const countries: unknown[] = [];
  const { service } = start({ countries });
  await service.load();
  countries.push(zambia);
  await service.load();
  expect(service.list.value).toEqual(readCountries([zambia]));
});

it('uses the bundled list when the broker is slow, and the broker’s when it arrives', async () => {
  vi.useFakeTimers();
  let answer = (_: unknown): void => undefined;
  const countries = new Promise((resolve) => {
    answer = resolve;
  });
  const { service } = start({ countries });
  const load = service.load();
  await vi.advanceTimersByTimeAsync(1000);
  await load;
  expect(service.list.value.length).toBeGreaterThan(200);
  answer([zambia]);
  await vi.advanceTimersByTimeAsync(0);
  expect(service.list.value).toEqual(readCountries([zambia]));
});

it('uses a late list of the broker if there is no other', async () => {
  vi.useFakeTimers();
  const countries = new Promise((resolve) => setTimeout(resolve, 5000, [zambia]));
  const { service } = start({ countries, own: null });
  const load = service.load().catch(() => undefined);
  await vi.advanceTimersByTimeAsync(1000);
  await load;
  expect(service.isMissing$.value).toBe(true);
  await vi.advanceTimersByTimeAsync(4000);
  expect([service.list.value, service.isMissing$.value]).toEqual([readCountries([zambia]), false]);
});

it('uses the cached list at once and the broker’s at the next start', async () => {
  const { service, store } = start({ kept: writeCountries(readCountries([bahamas])), countries: [zambia, bahamas] });
  await service.load();
  expect(service.list.value).toEqual(readCountries([bahamas]));
  await vi.waitFor(() => expect(store.get('countries')).toBe(writeCountries(readCountries([zambia, bahamas]))));
});

it('reloads a cached list without local names', async () => {
  const { service } = start({ kept: JSON.stringify([{ ...zambia, localName: undefined }]), countries: [zambia, bahamas] });
  await service.load();
  expect(service.list.value.map(({ name }) => name)).toEqual(['Bahamas', 'Zambia']);
});

it('keeps the cached list when the broker does not respond', async () => {
  const kept = writeCountries(readCountries([bahamas]));
  const { service, store } = start({ kept });
  await service.load();
  await new Promise((resolve) => setImmediate(resolve));
  expect(store.get('countries')).toBe(kept);
});

it.each([
  ['+44 7700 900123', 'GB'],
  ['+1 204 555 0123', 'CA'],
  ['1 204 555 0123', 'CA'],
  ['+1-242-555-0123', 'BS'],
  ['+1 212 555 0123', 'US'],
  ['+7 705 000 0000', 'KZ'],
  ['+7 495', 'RU'],
  ['+39 06 1234', 'IT'],
  ['+353 1', 'IE'],
  ['+60', 'MY'],
  ['+', undefined],
  ['', undefined],
])('%s is a number of %s', async (number, iso) => {
  const { service } = start();
  await service.load();
  expect(service.byPhone(number)?.shortCode).toBe(iso);
});

it.each<[string, World, string]>([
  ['the place counts first', { place: 'can', deviceLanguage: 'en-GB' }, 'CA'],
  ['then the device', { deviceLanguage: 'de-AT' }, 'AT'],
  ['a device without a country', { deviceLanguage: 'en' }, 'US'],
  ['a device whose language nobody can read', { deviceLanguage: 'en-US@posix' }, 'US'],
  ['a country that the list lacks', { deviceLanguage: 'sr-XK' }, 'GB'],
  ['a blocked country', { place: 'PRK' }, 'KP'],
])('guesses the country: %s', async (_, world, iso) => {
  expect((await start(world).service.guess())?.shortCode).toBe(iso);
});

it('uses a late location, except for callers that cannot wait', async () => {
  vi.useFakeTimers();
  const { service } = start({ place: new Promise((resolve) => setTimeout(resolve, 30_000, 'can')), deviceLanguage: 'pt-BR' });
  const quick = service.guess({ timeout: 1000 });
  const patient = service.guess();
  await vi.advanceTimersByTimeAsync(1000);
  expect((await quick)?.shortCode).toBe('BR');
  await vi.advanceTimersByTimeAsync(29_000);
  expect((await patient)?.shortCode).toBe('CA');
});

it('knows the countries whose residents are not accepted', async () => {
  const { service } = start();
  await service.load();
  const isProhibited = (iso: string) => service.list.value.filter(({ shortCode }) => shortCode === iso).map(service.isProhibited);
  expect([isProhibited('TR'), isProhibited('KP'), isProhibited('GB')]).toEqual([[true], [true], [false]]);
});
