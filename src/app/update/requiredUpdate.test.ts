import { expect, it } from 'vitest';
import { silentLog } from '../../testing/silentLog';
import { RequiredUpdate } from './requiredUpdate';

const ask = async (version: unknown, force = false, isAvailable = true): Promise<RequiredUpdate> => {
  const info = { os: 'android', version, buildType: 'release', tenant: 'global', force, url: 'https://store.test' };
  const check = new RequiredUpdate({ send: async (_, read) => read(info) }, silentLog, async () => isAvailable);
  await check.ask();
  return check;
};

it.each<[unknown, boolean]>([
  ['3.23.0', false],
  ['3.3.0', false],
  ['3.22.9', false],
  ['3.23', false],
  ['3.23.0.1', true],
  ['3.100.0', true],
  ['10.0.0', true],
  [undefined, false],
  ['<b>soon</b>', false],
])('version %s is newer: %s', async (version, isNewer) => {
  expect((await ask(version)).update.value !== undefined).toBe(isNewer);
});

it('shows an optional update once per run, and a required one on every navigation', async () => {
  const optional = await ask('4.0.0');
  const expected = '/update?from=%2Fportfolio&current-version=3.23.0&available-version=4.0.0';
  expect([optional.takeLocation('/portfolio'), optional.takeLocation('/insights')]).toEqual([expected, undefined]);
  const forced = await ask('4.0.0', true);
  expect([forced.takeLocation('/portfolio'), forced.takeLocation('/portfolio')]).toEqual([expected, expected]);
  expect((await ask('4.0.0', true, false)).takeLocation('/portfolio')).toBe(expected);
  expect((await ask('4.0.0', false, false)).takeLocation('/portfolio')).toBeUndefined();
});

it('keeps the last answer until the broker has a newer one', async () => {
  const info = { os: 'android', version: '4.0.0', buildType: 'release', tenant: 'global', force: true, url: 'https://store.test' };
  let asked = 0;
  let answer: object | undefined = info;
  const send = async <T>(_: unknown, read: (json: unknown) => T): Promise<T> => {
    asked++;
    if (!answer) throw new Error('503');
    return read(answer);
  };
  const check = new RequiredUpdate({ send }, silentLog, async () => true);
  await Promise.all([check.ask(), check.ask()]);
  expect([asked, check.update.value?.force]).toEqual([1, true]);
  answer = undefined;
  await check.ask();
  expect(check.update.value?.force).toBe(true);
  answer = { ...info, version: '3.23.0' };
  await check.ask();
  expect(check.update.value).toBeUndefined();
});
