import { expect, it } from 'vitest';
import { silentLog as log } from '../../testing/silentLog';
import { Domains } from './domains';

/** Each domain answers after its time; one without a time never does. */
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

it('asks only where there is a choice, and measures one group for all', async () => {
  const groups = { 'trading-api': ['/api', '/api-b'], 'web-api': ['/other'], 'static-content': ['/pictures', '/more'] };
  expect(await rank(groups, { '/api': 300, '/api-b': 20 })).toMatchObject({
    best: { 'trading-api': '/api-b', 'web-api': '/api-b', 'static-content': '/static-content-b' },
    asked: ['/api', '/api-b'],
  });
  expect(await rank({ 'web-api': ['/api'] })).toMatchObject({ best: { 'web-api': '/api' }, asked: [] });
});

it('names no domain where none answers', async () => {
  expect((await rank({ 'web-api': ['/api', '/api-b'], 'static-content': [] })).best).toEqual({});
});

it('takes another one when the chosen domain dies, and comes back only when that dies as well', async () => {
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
