import fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import { readAccount } from '../accounts/model/account';
import { readSettings } from '../accounts/model/accountSettingsService';
import { AppException } from '../core/failures';
import { isDecimal } from '../core/isDecimal';
import { readUser } from '../session/model/user';
import { readWallet } from '../session/model/wallet';
import { readAccountFlags, readCandles, readFigures, readTradeRecord } from '../trading/model/hubRecords';
import { readCategory } from '../trading/model/symbols/symbol';
import { readUpdateInfo } from './update/requiredUpdate';

const localization = { key: 'forex', defaultValue: 'FOREX', translations: { en: 'FOREX' } };

/** Each reader with a valid response. */
const readers: readonly (readonly [name: string, read: (json: unknown) => unknown, answer: object])[] = [
  [
    'user',
    readUser,
    {
      id: 'a',
      isSigned: true,
      countryId: 826,
      status: 'Approved',
      statusLocalization: localization,
      fullName: 'A',
      phone: '1',
      email: 'a@b',
    },
  ],
  ['wallet', readWallet, { id: '1', balance: '320.00', currency: 'USD' }],
  [
    'account',
    readAccount,
    {
      id: '1001',
      tradingAccountNumber: '500001',
      currency: 'USD',
      group: 'live-ecn-usd',
      tradingAccountType: 0,
      tradingAccountTypeName: 'ECN',
      tradingAccountTypeNameLocalization: localization,
      serverId: '1',
      serverName: 'Live',
      serverType: 1,
      enabled: true,
      actions: [{ name: 'CreateDeposit', enabled: true }],
      leverage: 200,
      balance: '2500.00',
    },
  ],
  ['settings', readSettings, { settings: { favorites: '{"symbols":["EURUSD"]}', quote_subscribe_period: '500' } }],
  [
    'instruments',
    readCategory,
    {
      id: 1,
      localization,
      symbols: [
        { id: 1, symbolName: 'EURUSD', localization, digits: 5, swapLong: '0', swapShort: '0', lotStep: '0.01', iconUrl: '/eu.svg' },
      ],
    },
  ],
  [
    'order',
    readTradeRecord,
    {
      Id: 1,
      Tm: '2026-01-01T00:00:00',
      Symbol: 'EURUSD',
      Type: 0,
      TradeRecordState: 0,
      VolumeLots: '0.1',
      Price: '1.1',
      Profit: '0',
      Comment: '',
    },
  ],
  [
    'figures',
    readFigures,
    { leverage: 200, balance: '1', equity: '1', volume: '0', margin: '0', marginFree: '1', level: '0', marginType: 0, levelType: 0 },
  ],
  ['flags', readAccountFlags, { enabled: true, readOnly: false }],
  ['candles', readCandles, { s: 'EURUSD', p: 1, r: [{ t: '2026-01-01T00:00:00Z', o: 1, h: 1, l: 1, c: 1, v: 1 }] }],
  ['update', readUpdateInfo, { os: 'android', version: '3.24.0', buildType: 'a', tenant: 'qrv', force: false, url: '/site/app' }],
];

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

/** The paths to all nested members. */
function pathsOf(value: unknown): readonly (readonly string[])[] {
  if (!isObject(value)) return [[]];
  return [[], ...Object.entries(value).flatMap(([key, member]) => pathsOf(member).map((path) => [key, ...path]))];
}

function replaced(value: unknown, [key, ...rest]: readonly string[], member: unknown): unknown {
  if (key === undefined) return member;
  const entries = Object.entries(isObject(value) ? value : {}).map(([name, each]) => [
    name,
    name === key ? replaced(each, rest, member) : each,
  ]);
  return Array.isArray(value) ? entries.map(([, each]) => each) : Object.fromEntries(entries);
}

/** Strings and numbers that reveal a missing value that was read anyway. */
function slips(value: unknown): readonly unknown[] {
  if (typeof value === 'string') return /^(undefined|null|NaN)$|\[object/.test(value) ? [value] : [];
  if (typeof value === 'number') return Number.isFinite(value) ? [] : [value];
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? [value] : [];
  return isObject(value) && !isDecimal(value) ? Object.values(value).flatMap(slips) : [];
}

const wrong = fc.oneof(
  fc.constantFrom(
    undefined,
    null,
    {},
    [],
    [null],
    '',
    ' ',
    '{',
    '{}',
    'true',
    -1,
    0.5,
    1e21,
    '1e99',
    '-1',
    { key: {} },
    { defaultValue: [] },
  ),
  fc.double({ noNaN: true, noDefaultInfinity: true }),
  fc.string(),
  fc.jsonValue().filter((value) => slips(value).length === 0),
);

describe('a response with an invalid member', () => {
  it.each(readers)('%s: becomes a complete record or one failure', (_, read, answer) => {
    expect(slips(read(answer))).toEqual([]);
    fc.assert(
      fc.property(fc.constantFrom(...pathsOf(answer)), wrong, (path, member) => {
        try {
          expect(slips(read(replaced(answer, path, member)))).toEqual([]);
        } catch (error) {
          if (!(error instanceof AppException)) throw error;
        }
      }),
      { numRuns: 1000 },
    );
  });
});
