import type { HttpClient } from '../../backend/http/httpClient';
import { as, type Refusal } from '../../backend/http/refusals';
import type { ApiRequest } from '../../backend/http/request';
import { CachedQuery } from '../../backend/storage/cachedQuery';
import type { NamedStore } from '../../backend/storage/namedStores';
import { logFetch } from '../../core/log/logFetch';
import type { Logger } from '../../core/log/logger';
import { loggedTask } from '../../core/state/loggedTask';
import { readableList, requiredList } from '../../core/wire/json';
import type { AppLocale } from '../../l10n/locale';
import { type NewsCategory, readNewsCategory, writeNewsCategory } from './newsCategory';
import { NewsNotFoundException } from './newsNotFoundException';
import { type NewsPages, pageSize } from './newsPages';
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

/** Most brokers list it first. */
const usualCategoryId = 1;

/** Language codes of the news: `en`, `zh-hans`, without a country. */
const newsLanguage = ({ language, script }: AppLocale): string => (script ? `${language}-${script.toLowerCase()}` : language);

/** An empty content distinguishes a complete article from one in a list. */
function readArticle(json: unknown): NewsPost {
  const post = readNewsPost(json);
  return { ...post, content: post.content ?? '' };
}

/** The broker's news, cached. */
export class NewsService {
  readonly #parts: Parts;
  readonly #categories = new Map<string, CachedQuery<readonly NewsCategory[]>>();
  readonly #news = new Map<string, CachedQuery<NewsPages>>();
  readonly #posts = new Map<number, CachedQuery<NewsPost>>();
  /** Articles for the next list that opens. */
  #early: { readonly key: string; readonly page: Promise<readonly NewsPost[] | undefined> } | undefined;

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /** Reads the first category from the cache, so that the news open at once. */
  async prefetch(): Promise<void> {
    const [first] = (await this.categories().find()) ?? [];
    if (first) await this.news(first.id).find();
  }

  /** In the current language, like everything here. */
  categories(): CachedQuery<readonly NewsCategory[]> {
    const { store, log } = this.#parts;
    const language = this.#language;
    const key = `categories-${language}`;
    return found(this.#categories, key, () => {
      const request = { area: 'news', path: 'post-types', query: { Language: language }, bearer: 'device' } as const;
      return new CachedQuery({
        log,
        tag: 'NewsHolder',
        event: 'LoadNewsEvent',
        device: {
          store,
          key,
          read: (stored) => requiredList(stored, readNewsCategory),
          write: (categories) => ({ [key]: categories.map(writeNewsCategory) }),
        },
        fetch: (known) => {
          // The first visit waits for one response instead of two in sequence.
          if (!known)
            this.#early = {
              key: `news-${usualCategoryId}-${language}`,
              page: this.#page(usualCategoryId, language, 0).catch(() => undefined),
            };
          return this.#fetch(['news categories'], request, (json) => readableList(json, readNewsCategory));
        },
      });
    });
  }

  news(categoryId: number): CachedQuery<NewsPages> {
    const { store, log } = this.#parts;
    const language = this.#language;
    const id = `${categoryId}-${language}`;
    const key = `news-${id}`;
    return found(this.#news, key, () => {
      // Of the pages from before a restart, only the first is on screen.
      let isRestored = true;
      return new CachedQuery({
        log,
        tag: 'NewsListHolder',
        event: 'LoadNewsScreenEvent',
        device: {
          store,
          key,
          read: (stored) => requiredList(stored, (page) => requiredList(page, readNewsPost)),
          write: (pages) => ({
            [key]: pages.map((page) => page.map(writeNewsPost)),
            [`paging-${id}`]: { pageNumber: pages.length - 1, pageSize, total: pageSize },
          }),
        },
        // Replaces all pages, because articles may have been withdrawn or corrected.
        fetch: async (known = []) => {
          const early = await this.#takeEarly(key);
          const numbers = isRestored ? [0] : known.keys();
          const pages =
            early && known.length === 0
              ? [early]
              : await Promise.all([...numbers].map((number) => this.#page(categoryId, language, number)));
          isRestored = false;
          return pages;
        },
      });
    });
  }

  /** Loads the next page. */
  loadMore(categoryId: number): Promise<NewsPages> {
    const language = this.#language;
    return loggedTask({ log: this.#parts.log, tag: 'NewsListHolder', event: 'LoadMoreNewsEvent' }, () =>
      this.news(categoryId).change(async (known = []) => [...known, await this.#page(categoryId, language, known.length)]),
    );
  }

  post(id: number): CachedQuery<NewsPost> {
    const { store, log } = this.#parts;
    const key = `post-${id}`;
    return found(
      this.#posts,
      id,
      () =>
        new CachedQuery({
          log,
          tag: 'ArticleHolder',
          event: 'LoadArticleEvent',
          device: { store, key, read: readNewsPost, write: (post) => ({ [key]: writeNewsPost(post) }) },
          fetch: () => this.#fetch(['news post'], { area: 'news', path: `posts/${id}`, bearer: 'device', refusals: notFound }, readArticle),
        }),
    );
  }

  /** Data of the article from a list, to start with. */
  preview(id: number): NewsPost | undefined {
    for (const { known } of this.#news.values()) {
      const post = known?.flat().find((each) => each.id === id);
      if (post) return post;
    }
    return undefined;
  }

  #fetch<Value>(about: readonly string[], request: ApiRequest, read: (json: unknown) => Value): Promise<Value> {
    const { client, log } = this.#parts;
    return logFetch(log, 'NewsRepositoryImpl', about, () => client.send(request, read));
  }

  #takeEarly(key: string): Promise<readonly NewsPost[] | undefined> | undefined {
    const early = this.#early;
    this.#early = undefined;
    return early?.key === key ? early.page : undefined;
  }

  get #language(): string {
    return newsLanguage(this.#parts.locale());
  }

  /** Starts at 0. Pages after the last one are empty. */
  async #page(categoryId: number, language: string, number: number): Promise<readonly NewsPost[]> {
    const query = { TypeId: categoryId, Page: number + 1, PageSize: pageSize, Language: language };
    try {
      return await this.#fetch(
        ['news', ` for newsType: ${categoryId} page: ${number}`],
        { area: 'news', path: 'posts', query, bearer: 'device', refusals: notFound },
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
