import { expect, it } from 'vitest';
import { AppConfiguration } from './appConfiguration';

const configuration = new AppConfiguration({
  services: { interestSite: 'https://www.broker.example/interest', leadSource: '/site/lead', chat: 'https://chat.example/open' },
});

it.each([
  ['https://www.broker.example/news/1', true],
  ['https://app.broker.example/site/terms', true],
  ['https://www.broker.example.evil.example/', false],
  ['https://www.broker.example@evil.example/', false],
  ['http://www.broker.example/', false],
  ['https://chat.example/open', false],
  ['javascript:alert(1)', false],
  ['www.broker.example', false],
])('%s is a site of the broker: %s', (address, isOwn) => {
  expect(configuration.isOwnSite(address, 'https://app.broker.example')).toBe(isOwn);
});
