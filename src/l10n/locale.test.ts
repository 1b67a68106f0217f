import { expect, it } from 'vitest';
import { localeForDevice, localeName, localeToJson, parseLocaleTag, readStoredLocale } from './locale';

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

it('restores only languages that are offered', () => {
  expect(readStoredLocale('pt-BR')).toEqual({ language: 'pt', country: 'BR' });
  expect(['fr', 'pt-PT', '?'].map(readStoredLocale)).toEqual([undefined, undefined, undefined]);
});

it.each([
  ['pt-BR', { language: 'pt-BR', country: 'BR' }],
  ['zh-Hans', { language: 'zh-Hans', country: 'zh' }],
  ['iw', { language: 'he', country: 'he' }],
])('maps the language for the broker: %s', (tag, json) => {
  expect(localeToJson(parseLocaleTag(tag) ?? { language: '' })).toEqual(json);
});
