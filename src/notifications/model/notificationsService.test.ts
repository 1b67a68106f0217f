import { expect, it } from 'vitest';
import { silentLog as log } from '../../testing/silentLog';
import { json, testClient } from '../../testing/testClient';
import { NotificationsService } from './notificationsService';

interface Entry {
  readonly id: string;
  read: boolean;
  readonly content?: null;
}

/** A broker with this many notifications, the newest three unread. */
function open(count: number) {
  const entries: Entry[] = Array.from({ length: count }, (_, i) => ({ id: `n-${count - i}`, read: i >= 3 }));
  const broker = { entries, isReachable: true, broken: 'nothing', calls: [] as string[] };
  const { client } = testClient(async (url, { method = 'GET' }) => {
    const { pathname, searchParams } = new URL(url, 'http://broker');
    const path = pathname.replace(/^.*notifications\//, '');
    broker.calls.push(`${method} ${path}${searchParams.get('pageNumber') ?? ''}`);
    if (!broker.isReachable || path === broker.broken) return json({}, { status: 500 });
    if (method === 'PATCH') {
      const entry = broker.entries.find(({ id }) => id === path);
      if (entry) entry.read = true;
      return entry ? new Response() : json({}, { status: 404 });
    }
    if (path === 'stats') return json({ unread: broker.entries.filter(({ read }) => !read).length });
    const pageNumber = Number(searchParams.get('pageNumber'));
    const result = broker.entries
      .slice((pageNumber - 1) * 20, pageNumber * 20)
      .map((entry) => ({ date: '2026-03-02T09:31:10Z', source: 'Deposit', content: 'It has arrived.', ...entry }));
    return json({ page: { pageNumber, pageSize: 20, total: broker.entries.length }, result });
  });
  const service = new NotificationsService(client, log);
  const come = (): void => void broker.entries.unshift({ id: `n-${broker.entries.length + 1}`, read: false });
  const ids = () => service.states.value.data?.items.map(({ id }) => id);
  return { service, broker, come, ids };
}

it.each([0, 1, 19, 20, 30])('loads every entry once while %s new ones arrive', async (news) => {
  const { service, broker, come, ids } = open(45);
  await Promise.all([service.refresh(), service.refresh(), service.loadMore()]);
  expect([ids()?.length, service.states.value.data?.hasMore]).toEqual([40, true]);
  for (let i = 0; i < news; i++) come();
  for (let i = 0; i < 9; i++) await service.loadMore();
  expect(ids()).toEqual(broker.entries.map(({ id }) => id));
  expect(service.states.value.data?.hasMore).toBe(false);
});

it('reaches the end while old entries disappear and new ones arrive', async () => {
  const { service, broker, ids } = open(45);
  await service.refresh();
  await service.loadMore();
  for (let i = 0; i < 3; i++) {
    broker.entries.pop();
    broker.entries.unshift({ id: `new-${i}`, read: false });
  }
  for (let i = 0; i < 3; i++) await service.loadMore();
  expect(ids()).toEqual(expect.arrayContaining(broker.entries.map(({ id }) => id)));
  expect(service.states.value.data?.hasMore).toBe(false);
});

it('skips unreadable entries only', async () => {
  const { service, broker, ids } = open(45);
  broker.entries[4] = { id: 'odd', read: true, content: null };
  await service.refresh();
  for (let i = 0; i < 4; i++) await service.loadMore();
  expect([ids()?.length, service.states.value.data?.hasMore]).toEqual([44, false]);
});

it('marks as read at once, synchronises when online, and always counts correctly', async () => {
  const { service, broker, ids } = open(5);
  await service.refresh();
  expect(service.unread.value).toBe(3);
  broker.isReachable = false;
  service.markRead('n-5');
  service.markRead('n-5');
  expect([service.unread.value, service.states.value.data?.items[0]?.isRead]).toEqual([2, true]);
  await expect(service.refresh()).rejects.toMatchObject({ l10n: { l10NKey: 'get_notifications_error' } });
  expect([service.unread.value, ids()?.length]).toEqual([2, 5]);

  broker.isReachable = true;
  await service.catchUp();
  expect([service.unread.value, broker.entries[0]?.read]).toEqual([2, true]);
  // One that was deleted on another device must not block the others.
  service.markRead('gone');
  await service.refresh();
  expect(service.unread.value).toBe(2);
});

it.each(['n-5', 'stats'])('shows the list although the broker fails at %s', async (broken) => {
  const { service, broker, ids } = open(5);
  broker.broken = broken;
  service.markRead('n-5');
  service.markRead('n-4');
  await service.refresh();
  expect(ids()?.length).toBe(5);
  expect(service.states.value.data?.items.map(({ isRead }) => isRead)).toEqual([true, true, false, true, true]);
  expect(broker.entries[1]?.read).toBe(true);
});
