import { describe, expect, it } from 'vitest';
import { keptLog } from '../../testing/keptLog';
import { decimal } from '../decimal';
import { logCsv } from './logCsv';
import { Logger } from './logger';
import { Loggers, readLogConfiguration } from './loggers';

describe('masking', () => {
  const secrets = [
    'Secret123',
    '123456',
    'alex@example.com',
    '7700900123',
    'eyJhbGci.eyJzdWIi.c2ln',
    'Alex Morgan',
    '500001',
    '2291.92',
    'b1946ac9-2',
    'GB33BUKB',
  ];

  it.each<[string, unknown]>([
    ['an event with a password', { type: 'SubmitLoginEvent', login: 'alex@example.com', password: 'Secret123' }],
    [
      'nested records',
      { type: 'StateEvent', data: { user: { fullName: 'Alex Morgan', phone: '7700900123' }, accessToken: 'eyJhbGci.eyJzdWIi.c2ln' } },
    ],
    ['a member that nobody has listed', { type: 'IbanEvent', iban: 'GB33BUKB', owner: { taxNumber: 'GB33BUKB' } }],
    ['a pushed digit', { type: 'DigitPushedEvent', digit: 5, code: '123456' }],
    ['texts inside texts', 'POST {"password":"Secret123","verificationCode": "123456"} Authorization: Bearer eyJhbGci.eyJzdWIi.c2ln'],
    [
      'money and accounts',
      {
        type: 'OrderEvent',
        freeMargin: decimal('2291.92'),
        text: '2291.92',
        balance: 2291.92,
        total_funds: 2291.92,
        fromAccountNumber: 500001,
      },
    ],
    ['the query of a call', '/api/trading-accounts?TradingAccount=500001&ApplicationId=1&amount=2291.92'],
    ['a log line about an account', 'Get Transactions accountId: 500001 type: TransactionType.all, tradingAccountNumber: 500001'],
    [
      'the number of a device',
      { deviceSerialNumber: 'b1946ac9-2', text: '/api/settings/v1/settings/b1946ac9-2/1?SerialNumber=b1946ac9-2' },
    ],
    ['addresses', '/api/trade?id=1&access_token=eyJhbGci.eyJzdWIi.c2ln&email=alex%40example.com&phone=7700900123'],
    ['a text that is cut within one', { text: `${'-'.repeat(68)} alex@example.com` }],
    ['a phone number in prose', 'called +44 7700900123 back, or alex@example.com'],
  ])('hides secrets in %s', (_, value) => {
    const { entries, output } = keptLog();
    const log = new Logger('flowAuth', 'extended', [output]);
    log.info(log.mask(value));
    log.exception(typeof value === 'string' ? value : 'failed', value);
    const written = JSON.stringify(entries);
    for (const secret of secrets) expect(written).not.toContain(secret);
    expect(written).not.toContain('alex@');
  });

  it('shows kinds and states', () => {
    const log = new Logger('main', 'extended', [keptLog().output]);
    expect(log.mask({ type: 'StepEvent', status: 'paid', isUp: true, rows: [1, 2] })).toBe(
      'StepEvent{status: paid, isUp: true, rows: [2]}',
    );
  });

  it('is fast for very long words', { timeout: 5000 }, () => {
    const { entries, output } = keptLog();
    new Logger('main', 'extended', [output]).info('password'.repeat(1000));
    expect(entries).toHaveLength(1);
  });
});

it.each([
  ['extended', ['info', 'debug', 'warning', 'exception']],
  ['debug', ['debug', 'warning', 'exception']],
  ['exception', ['exception']],
  ['none', []],
])('from the level %s on, writes %j, and builds no text for other levels', (common, written) => {
  const { entries, output } = keptLog();
  const log = new Loggers(readLogConfiguration({ common, nobody: 'debug', flowAuth: 'loud' }), [output]).get('flowAuth');
  const built: string[] = [];
  const build = (text: string) => () => {
    built.push(text);
    return text;
  };
  for (const level of ['info', 'debug', 'warning'] as const) log[level](build(level));
  log.exception(build('exception'), new Error('why'));
  expect([entries.map(({ message }) => message), built]).toEqual([written, written]);
});

it('keeps quotes, line breaks and formulas inside their column', () => {
  const time = new Date(2026, 2, 5, 9, 7, 3);
  const csv = logCsv([{ time, level: 'extended', name: 'main', tag: '=1+1', message: 'say "hi";\nnext' }]);
  expect(csv).toBe('DateTime;Level;Name;Tag;Message\r\n"5/3/2026 9:07:03";"extended";"main";"\'=1+1";"say ""hi""; ⏎ next"\r\n');
});
