import { expect, it } from 'vitest';
import { MemoryTables } from '../../backend/storage/memoryTables';
import { NamedStores } from '../../backend/storage/namedStores';
import { silentLog as log } from '../../testing/silentLog';
import { json, testClient } from '../../testing/testClient';
import { hasMorePages, type NewsPages, postsIn } from './newsPages';
import { NewsService } from './newsService';

/** A broker with this many posts, the newest with the highest id. */
function open(count: number, unreadable?: number) {
  const broker = { newest: count, isReachable: true, title: 'A &amp; B', withdrawn: new Set<number>(), calls: [] as string[] };
  const { client } = testClient(async (url) => {
    const { pathname, searchParams } = new URL(url, 'http://broker');
    broker.calls.push(`${pathname.replace(/^.*v1\//, '')}?${searchParams}`);
    if (!broker.isReachable) return json({}, { status: 500 });
    if (pathname.endsWith('post-types')) return json([{ id: 1, name: 'Market News' }]);
    const first = (Number(searchParams.get('Page')) - 1) * 10;
    const posts = down(broker.newest)
      .filter((id) => !broker.withdrawn.has(id))
      .slice(first, first + 10)
      .map((id) => ({ id: id === unreadable ? null : id, title: broker.title }));
    return posts.length > 0 ? json(posts) : json({}, { status: 404 });
  });
  const tables = new MemoryTables();
  const store = new NamedStores(tables, log).open('NewsPersistent');
  const locale = { current: { language: 'en' } as { language: string; script?: string } };
  const start = () => new NewsService({ client, store, locale: () => locale.current, log });
  return { broker, store, locale, start };
}

const ids = (pages: NewsPages | undefined) => postsIn(pages ?? []).map(({ id }) => id);
const down = (from: number, to = 1) => Array.from({ length: from - to + 1 }, (_, i) => from - i);

it.each([0, 1, 9, 10])('loads every post once to the end while %s new ones are published', async (published) => {
  const { broker, start } = open(25);
  const news = start();
  await Promise.all([news.news(1).ask(), news.news(1).ask(), news.loadMore(1)]);
  expect(broker.calls).toEqual(['posts?TypeId=1&Page=1&PageSize=10&Language=en', 'posts?TypeId=1&Page=2&PageSize=10&Language=en']);
  broker.newest += published;
  let pages = await news.news(1).ask();
  while (hasMorePages(pages)) pages = await news.loadMore(1);
  expect(ids(pages)).toEqual(down(25 + published));
});

it('requests the first posts together with the categories, once', async () => {
  const { broker, start } = open(12);
  const news = start();
  await news.categories().ask();
  expect(broker.calls).toHaveLength(2);
  expect(ids(await news.news(1).ask())).toEqual(down(12, 3));
  expect(broker.calls).toHaveLength(2);
  await news.loadMore(1);
  expect(ids(await news.news(1).ask())).toEqual(down(12));
});

it('continues after an unreadable post', async () => {
  const { start } = open(25, 18);
  const news = start();
  let pages = await news.news(1).ask();
  while (hasMorePages(pages)) pages = await news.loadMore(1);
  expect(ids(pages)).toEqual(down(25).filter((id) => id !== 18));
});

it('takes over corrections and withdrawals on all pages that were loaded', async () => {
  const { broker, start } = open(25);
  const news = start();
  await news.news(1).ask();
  await news.loadMore(1);
  broker.withdrawn.add(24).add(12);
  broker.title = 'Corrected';
  const pages = await news.news(1).ask();
  expect(ids(pages)).toEqual(down(25, 4).filter((id) => !broker.withdrawn.has(id)));
  expect(new Set(postsIn(pages).map(({ title }) => title))).toEqual(new Set(['Corrected']));
});

it('restores read posts after a restart, for each language, without unreadable ones', async () => {
  const { broker, store, locale, start } = open(12);
  const first = start();
  await Promise.all([first.categories().ask(), first.news(1).ask()]);
  await first.loadMore(1);
  broker.isReachable = false;
  const next = start();
  await next.prefetch();
  expect(next.categories().known).toHaveLength(1);
  expect(ids(next.news(1).known)).toEqual(down(12));
  await expect(next.news(1).ask()).rejects.toThrow();
  expect(ids(next.news(1).known)).toEqual(down(12));

  locale.current = { language: 'zh', script: 'Hans' };
  expect(await next.news(1).find()).toBeUndefined();
  broker.isReachable = true;
  await next.news(1).ask();
  expect(broker.calls.at(-1)).toContain('Language=zh-hans');

  await store.write('news-1-zh-hans', 'damaged');
  const last = start();
  expect(await last.news(1).find()).toBeUndefined();
  expect(ids(await last.news(1).ask())).toEqual(down(12, 3));
});

it('ends with a page that repeats the one before', () => {
  const pages = [[{ id: 2 }], [{ id: 1 }], [{ id: 1 }]] as unknown as NewsPages;
  expect([1, 2, 3].map((count) => hasMorePages(pages.slice(0, count)))).toEqual([true, true, false]);
});

it('accepts an empty category', async () => {
  const { start } = open(0);
  const pages = await start().news(1).ask();
  expect([ids(pages), hasMorePages(pages)]).toEqual([[], false]);
});
