import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { memoryStore } from '../../testing/memoryStore';
import { keepVisitor, readVisitor } from './chatVisitor';
import { liveChatAddress } from './liveChatAddress';
import { messagingChannel } from './messagingChat';

beforeEach(() => void vi.stubGlobal('location', { origin: 'https://app.test' }));
afterEach(() => vi.unstubAllGlobals());

const groups = { zh: '44', th: '45', en: '0' };

it.each([
  ['th', groups, '45'],
  ['zh', groups, '44'],
  ['ko', groups, '0'],
  ['ko', {}, '0'],
  ['zh', {}, '44'],
  ['ko', [], '0'],
])('chooses the support group for the language %s', (language, known, group) => {
  const service = { address: '/open_chat', licence: '10000001', groups: known };
  expect(liveChatAddress(service, language, { name: 'Ann & Bo', email: 'a+b@example.com' })).toBe(
    `https://app.test/open_chat?license_id=10000001&group=${group}&name=Ann%20%26%20Bo&email=a%2Bb%40example.com`,
  );
});

it('uses the messaging service only for languages with a channel', () => {
  const channels = [{ locale: 'th', androidChannelKey: 'key-th', iosChannelKey: 'i' }, { locale: 'vi' }, null];
  expect(['th', 'vi', 'en'].map((language) => messagingChannel(channels, language))).toEqual(['key-th', undefined, undefined]);
});

it('never mixes the names of two users', async () => {
  const store = memoryStore();
  await keepVisitor(store, { name: 'Ann Lee', email: 'ann@example.com' }, 'client-1');
  expect([await readVisitor(store, 'client-1'), await readVisitor(store, 'client-2'), await readVisitor(store)]).toEqual([
    { name: 'Ann Lee', email: 'ann@example.com' },
    undefined,
    undefined,
  ]);
});
