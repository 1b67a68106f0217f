import type { HttpClient } from '../../backend/http/httpClient';
import { as, type Refusal } from '../../backend/http/refusals';
import { CachedQuery } from '../../backend/storage/cachedQuery';
import type { NamedStore } from '../../backend/storage/namedStores';
import type { Logger } from '../../core/log/logger';
import { readableList, requiredList } from '../../core/wire/json';
import type { AppLocale } from '../../l10n/locale';
import { type NewsCategory, readNewsCategory, writeNewsCategory } from './newsCategory';
import { NewsNotFoundException } from './newsNotFoundException';
import { type NewsPages, pageSize, withNewest } from './newsPages';
import { type NewsPost, readNewsPost, writeNewsPost } from './newsPost';

interface Parts {
  readonly client: Pick<HttpClient, 'send'>;
  readonly store: Pick<NamedStore, 'read' | 'writeAll'>;
  readonly locale: () => AppLocale;
  readonly log: Logger;
}

const notFound: readonly Refusal[] = [
  { status: 404, failure: as(NewsNotFoundException, 'empty_news_list_message', 'No news records match the filtering conditions.') },
];

/** As the broker's editors name their languages: `en`, `zh-hans`, never with a country. */
const newsLanguage = ({ language, script }: AppLocale): string => (script ? `${language}-${script.toLowerCase()}` : language);

/** A whole post has a content, if only an empty one: so it differs from those in lists. */
function readArticle(json: unknown): NewsPost {
  const post = readNewsPost(json);
  return { ...post, content: post.content ?? '' };
}

/** The broker's news, each kind as it was read last and as it is now. */
export class NewsService {
  readonly #parts: Parts;
  readonly #categories = new Map<string, CachedQuery<readonly NewsCategory[]>>();
  readonly #news = new Map<string, CachedQuery<NewsPages>>();
  readonly #posts = new Map<number, CachedQuery<NewsPost>>();

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /** Has at hand what the news begin with, so that they open without a wait. */
  async prefetch(): Promise<void> {
    const [first] = (await this.categories().find()) ?? [];
    if (first) await this.news(first.id).find();
  }

  /** In the present language, as everything here. */
  categories(): CachedQuery<readonly NewsCategory[]> {
    const language = this.#language;
    const key = `categories-${language}`;
    return found(this.#categories, key, () => {
      const request = { area: 'news', path: 'post-types', query: { Language: language }, bearer: 'device', refresh: true } as const;
      return new CachedQuery<readonly NewsCategory[]>({
        ...this.#parts,
        key,
        read: (stored) => requiredList(stored, readNewsCategory),
        write: (categories) => ({ [key]: categories.map(writeNewsCategory) }),
        fetch: () => this.#parts.client.send(request, (json) => readableList(json, readNewsCategory)),
      });
    });
  }

  news(categoryId: number): CachedQuery<NewsPages> {
    const language = this.#language;
    const id = `${categoryId}-${language}`;
    const key = `news-${id}`;
    return found(
      this.#news,
      key,
      () =>
        new CachedQuery<NewsPages>({
          ...this.#parts,
          key,
          read: (stored) => requiredList(stored, (page) => requiredList(page, readNewsPost)),
          write: (pages) => ({
            [key]: pages.map((page) => page.map(writeNewsPost)),
            [`paging-${id}`]: { pageNumber: pages.length - 1, pageSize, total: pageSize },
          }),
          fetch: async (known = []) => withNewest(known, await this.#page(categoryId, language, 0)),
        }),
    );
  }

  /** The posts that follow on those read so far. */
  loadMore(categoryId: number): Promise<NewsPages> {
    const language = this.#language;
    return this.news(categoryId).change(async (known = []) => [...known, await this.#page(categoryId, language, known.length)]);
  }

  post(id: number): CachedQuery<NewsPost> {
    const key = `post-${id}`;
    return found(
      this.#posts,
      id,
      () =>
        new CachedQuery({
          ...this.#parts,
          key,
          read: readNewsPost,
          write: (post) => ({ [key]: writeNewsPost(post) }),
          fetch: () =>
            this.#parts.client.send(
              { area: 'news', path: `posts/${id}`, bearer: 'device', refresh: true, refusals: notFound },
              readArticle,
            ),
        }),
    );
  }

  /** What a list has told of the post: enough to begin with. */
  preview(id: number): NewsPost | undefined {
    for (const { known } of this.#news.values()) {
      const post = known?.flat().find((each) => each.id === id);
      if (post) return post;
    }
    return undefined;
  }

  get #language(): string {
    return newsLanguage(this.#parts.locale());
  }

  /** Counted from 0. Past the end there are no posts. */
  async #page(categoryId: number, language: string, number: number): Promise<readonly NewsPost[]> {
    const query = { TypeId: categoryId, Page: number + 1, PageSize: pageSize, Language: language };
    try {
      return await this.#parts.client.send(
        { area: 'news', path: 'posts', query, bearer: 'device', refresh: true, refusals: notFound },
        (json) => readableList(json, readNewsPost),
      );
    } catch (error) {
      if (error instanceof NewsNotFoundException) return [];
      throw error;
    }
  }
}

function found<Key, Value>(map: Map<Key, Value>, key: Key, make: () => Value): Value {
  const value = map.get(key) ?? make();
  map.set(key, value);
  return value;
}
