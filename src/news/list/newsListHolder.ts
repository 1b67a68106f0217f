import type { Observable } from 'rxjs';
import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { NewsPages } from '../model/newsPages';
import type { NewsService } from '../model/newsService';

type NewsListEvent = { readonly type: 'LoadNewsScreenEvent' } | { readonly type: 'LoadMoreNewsEvent' };

interface Services {
  readonly categoryId: number;
  readonly news: Pick<NewsService, 'news' | 'loadMore'>;
  /** The network may be back, and there may be news. */
  readonly wakeUps: Observable<unknown>;
  readonly log: Logger;
}

/** Articles of one category. */
export class NewsListHolder extends StateHolder<NewsListEvent, NewsPages, Services> {
  protected readonly name = 'NewsListHolder';

  constructor(services: Services) {
    super(services, { data: services.news.news(services.categoryId).known }, { type: 'LoadNewsScreenEvent' });
    this.follow(services.wakeUps, () => ({ type: 'LoadNewsScreenEvent' }));
  }

  protected readonly handlers: Handlers<NewsListEvent> = {
    LoadNewsScreenEvent: () => this.revalidate(this.services.news.news(this.services.categoryId)),

    LoadMoreNewsEvent: async () => {
      // Hides the previous error during the retry.
      if (this.state.error !== undefined) this.change({});
      this.change({ data: await this.services.news.loadMore(this.services.categoryId) });
    },
  };
}
