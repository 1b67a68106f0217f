import { expect, it } from 'vitest';
import { localeForDevice, localeName, localeToJson, parseLocaleTag, readStoredLocale, selectableLocales } from './locale';

it.each([
  ['en_GB', 'en'],
  ['pt-PT', 'pt_BR'],
  ['es_ES', 'es_MX'],
  ['ar-SA', 'ar_AE'],
  ['in_ID', 'id_ID'],
  ['zh', 'zh_Hans'],
  ['zh-CN', 'zh_Hans'],
  ['zh-TW', 'zh_Hant'],
  ['zh_Hant_HK', 'zh_Hant'],
  ['fr_FR', 'en'],
  ['', 'en'],
])('a device with %s starts in %s', (device, name) => {
  expect(localeName(localeForDevice(device))).toBe(name);
});

it('restores only languages that the app speaks', () => {
  expect(readStoredLocale('pt-BR')).toEqual({ language: 'pt', country: 'BR' });
  expect(['fr', 'pt-PT', '?'].map(readStoredLocale)).toEqual([undefined, undefined, undefined]);
});

it('offers Korean only on Korean devices', () => {
  const nine = ['en', 'es_MX', 'id_ID', 'ms', 'pt_BR', 'th', 'vi', 'zh_Hans', 'zh_Hant'];
  expect(selectableLocales('en-US').map(localeName)).toEqual(nine);
  expect(selectableLocales('ko-KR').map(localeName)).toEqual(nine.toSpliced(3, 0, 'ko_KR'));
});

it.each([
  ['pt-BR', { language: 'pt-BR', country: 'BR' }],
  ['zh-Hans', { language: 'zh-Hans', country: 'zh' }],
  ['iw', { language: 'he', country: 'he' }],
])('maps the language for the broker: %s', (tag, json) => {
  expect(localeToJson(parseLocaleTag(tag) ?? { language: '' })).toEqual(json);
});
