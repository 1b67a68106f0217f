import { expect, it } from 'vitest';
import { silentLog as log } from '../../testing/silentLog';
import { Domains } from './domains';

/** Each domain answers after its delay; one without a delay never does. */
async function rank(domains: Readonly<Record<string, readonly string[]>>, times: Readonly<Record<string, number>> = {}) {
  const asked: string[] = [];
  const model = { domains: new Map(Object.entries(domains)), descriptors: new Map() };
  const found = new Domains(
    model,
    async (domain) => {
      asked.push(domain);
      return times[domain];
    },
    log,
  );
  await found.ready;
  await Promise.resolve();
  return { best: Object.fromEntries(found.found), asked, found };
}

const alike = {
  'web-api': ['/api', '/api-b'],
  'trading-api': ['/api', '/api-b'],
  'static-content': ['/static-content', '/static-content-b'],
};

it.each<[string, Readonly<Record<string, readonly string[]>>, object, readonly string[]]>([
  [
    'measures groups on the same hosts once',
    alike,
    { 'web-api': '/api-b', 'trading-api': '/api-b', 'static-content': '/static-content-b' },
    ['/api', '/api-b'],
  ],
  [
    'uses only the hosts of each group',
    { 'web-api': ['/api', '/api-b'], 'trading-api': ['https://trade.test/api'], 'static-content': ['/pictures', '/more'] },
    { 'web-api': '/api-b', 'trading-api': 'https://trade.test/api', 'static-content': '/more' },
    ['/api', '/api-b', '/pictures', '/more'],
  ],
  ['measures no single domain', { 'web-api': ['/api'], other: ['/more'] }, { 'web-api': '/api', other: '/more' }, []],
])('%s', async (_, groups, best, asked) => {
  const ranked = await rank(groups, { '/api': 300, '/api-b': 20, '/pictures': 300, '/more': 20 });
  expect([ranked.best, ranked.asked]).toEqual([best, asked]);
});

it('chooses no domain if none responds', async () => {
  expect((await rank({ 'web-api': ['/api', '/api-b'], 'static-content': [] })).best).toEqual({});
});

it('switches when the chosen domain fails, and returns only when the new one fails too', async () => {
  const times: Record<string, number> = { '/api': 300, '/api-b': 20 };
  const { found, asked } = await rank(alike, times);
  const looked = async () => {
    await Promise.all([found.lookAgain(), found.lookAgain()]);
    return Object.fromEntries(found.found);
  };
  delete times['/api-b'];
  const other = { 'web-api': '/api', 'trading-api': '/api', 'static-content': '/static-content' };
  expect(await looked()).toEqual(other);
  times['/api-b'] = 20;
  asked.length = 0;
  expect([await looked(), asked]).toEqual([other, ['/api']]);
  delete times['/api'];
  delete times['/api-b'];
  expect(await looked()).toEqual(other);
});
