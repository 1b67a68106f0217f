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

it('measures only groups with several domains, each group once', async () => {
  const groups = { 'trading-api': ['/api', '/api-b'], 'web-api': ['/other'], 'static-content': ['/pictures', '/more'] };
  expect(await rank(groups, { '/api': 300, '/api-b': 20 })).toMatchObject({
    best: { 'trading-api': '/api-b', 'web-api': '/api-b', 'static-content': '/static-content-b' },
    asked: ['/api', '/api-b'],
  });
  expect(await rank({ 'web-api': ['/api'] })).toMatchObject({ best: { 'web-api': '/api' }, asked: [] });
});

it('chooses no domain if none responds', async () => {
  expect((await rank({ 'web-api': ['/api', '/api-b'], 'static-content': [] })).best).toEqual({});
});

it('switches when the chosen domain fails, and returns only when the new one fails too', async () => {
  const times: Record<string, number> = { '/api': 300, '/api-b': 20 };
  const { found, asked } = await rank({ 'web-api': ['/api', '/api-b'], 'static-content': [] }, times);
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
