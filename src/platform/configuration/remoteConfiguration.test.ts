import * as fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import { keptLog } from '../../testing/keptLog';
import { RemoteConfiguration } from './remoteConfiguration';
import { type StructureKey, structures } from './remoteDefaults';

async function configure(answer: unknown, country = '') {
  const { log, entries } = keptLog();
  const client = {
    send: async <T>(_: unknown, read: (json: unknown) => T) => read(answer === undefined ? undefined : { value: answer }),
  };
  const configuration = new RemoteConfiguration({ client, country: () => country, log });
  await configuration.ready;
  return { configuration, entries };
}

const condition = (value: unknown, parts: Readonly<Record<string, string>>) => ({ value, ...parts });

describe('a feature flag', () => {
  const inIran = condition(true, { country: '["KP","IR"]', platform: 'android' });

  it.each<[string, unknown, string, boolean, number]>([
    ['missing', undefined, '', false, 1],
    ['plain', { value: true, valueType: 'BOOLEAN' }, '', true, 0],
    ['the text "false"', { value: 'false', valueType: 'STRING' }, '', false, 1],
    ['the text "true"', { value: 'true', valueType: 'BOOLEAN' }, '', true, 0],
    ['a number', { value: 1, valueType: 'BOOLEAN' }, '', false, 1],
    ['no object', 'true', '', false, 1],
    ['an object that is no text', { value: { toString: [] }, valueType: 'BOOLEAN' }, '', false, 1],
    ['for the user’s country', { value: false, valueType: 'BOOLEAN', conditions: [inIran] }, 'IR', true, 0],
    ['for another country', { value: false, valueType: 'BOOLEAN', conditions: [inIran] }, 'GB', false, 0],
    ['while the country is unknown', { value: false, valueType: 'BOOLEAN', conditions: [inIran] }, '', false, 0],
    ['for another platform', { value: false, valueType: 'BOOLEAN', conditions: [{ ...inIran, platform: 'ios' }] }, 'IR', false, 0],
    ['for all platforms', { value: false, valueType: 'BOOLEAN', conditions: [{ ...inIran, platform: null }] }, 'IR', true, 0],
    ['for all countries', { value: false, valueType: 'BOOLEAN', conditions: [{ ...inIran, country: null }] }, '', true, 0],
    ['with an unreadable condition', { value: false, valueType: 'BOOLEAN', conditions: [condition(true, { country: '[' })] }, '', false, 0],
    [
      'with two that hold',
      { value: false, valueType: 'BOOLEAN', conditions: [condition(true, { platform: 'android' }), condition(false, {})] },
      '',
      true,
      0,
    ],
  ])('%s', async (_, entry, country, expected, warnings) => {
    const { configuration, entries } = await configure({ disable_trading: entry }, country);
    expect(configuration.bool('disable_trading')).toBe(expected);
    expect(entries.filter(({ level }) => level === 'warning')).toHaveLength(warnings);
  });
});

it('uses its defaults when the broker does not respond', async () => {
  const { configuration } = await configure(undefined);
  expect(configuration.bool('is_legacy_registration')).toBe(true);
  expect(configuration.text('push_service_transport')).toBe('Pushy');
  expect(configuration.list('prohibited_country_list')).toHaveLength(34);
});

it.each<[StructureKey, string | undefined, unknown, readonly string[]]>([
  ['force_deposit_kyc', undefined, undefined, ['CN']],
  ['force_deposit_kyc', undefined, '["CN', []],
  ['prohibited_country_list', undefined, '{"US":true}', structures.prohibited_country_list],
  ['prohibited_country_list', undefined, '', []],
  ['user_interest_configuration', 'countryIds', '{"countryIds":[826,"40"]}', ['826', '40']],
])('reads the list %s %s of %j as %j', async (key, member, value, expected) => {
  const { configuration } = await configure(value === undefined ? {} : { [key]: { value, valueType: 'STRING' } });
  expect(configuration.list(key, member)).toEqual(expected);
});

it('never fails on an invalid response', async () => {
  const entry = fc.record({ value: fc.jsonValue(), valueType: fc.jsonValue(), conditions: fc.jsonValue() });
  await fc.assert(
    fc.asyncProperty(fc.oneof(entry, fc.jsonValue()), async (sent) => {
      const { configuration } = await configure({ disable_trading: sent, push_service_transport: sent, livechat_groups: sent });
      expect([typeof configuration.bool('disable_trading'), typeof configuration.text('push_service_transport')]).toEqual([
        'boolean',
        'string',
      ]);
      expect(configuration.json('livechat_groups')).toBeTypeOf('object');
    }),
  );
});
