import { expect, it } from 'vitest';
import { Logger } from '../../core/logger';
import { Domains } from './domains';

const log = new Logger('serviceHttp', 'none', []);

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
  return { best: Object.fromEntries(found.found), asked };
}

it('asks only where there is a choice, and measures one group for all', async () => {
  const groups = { 'trading-api': ['/api', '/api-b'], 'web-api': ['/other'], 'static-content': ['/pictures', '/more'] };
  expect(await rank(groups, { '/api': 300, '/api-b': 20 })).toEqual({
    best: { 'trading-api': '/api-b', 'web-api': '/api-b', 'static-content': '/static-content-b' },
    asked: ['/api', '/api-b'],
  });
  expect(await rank({ 'web-api': ['/api'] })).toMatchObject({ best: { 'web-api': '/api' }, asked: [] });
});

it('names no domain where none answers', async () => {
  expect((await rank({ 'web-api': ['/api', '/api-b'], 'static-content': [] })).best).toEqual({});
});
