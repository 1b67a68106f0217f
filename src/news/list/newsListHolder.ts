import type { Observable } from 'rxjs';
import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { NewsPages } from '../model/newsPages';
import type { NewsService } from '../model/newsService';

type NewsListEvent = { readonly type: 'LoadNewsScreenEvent' } | { readonly type: 'LoadMoreNewsEvent' };

interface Services {
  readonly categoryId: number;
  readonly news: Pick<NewsService, 'news' | 'loadMore'>;
  /** Then the line may be back, and there may be news. */
  readonly wakeUps: Observable<unknown>;
  readonly log: Logger;
}

/** The posts of one category, as far as somebody has read. */
export class NewsListHolder extends StateHolder<NewsListEvent, NewsPages, Services> {
  protected readonly name = 'NewsListHolder';

  constructor(services: Services) {
    super(services, { data: services.news.news(services.categoryId).known }, { type: 'LoadNewsScreenEvent' });
    this.follow(services.wakeUps, () => ({ type: 'LoadNewsScreenEvent' }));
  }

  protected readonly handlers: Handlers<NewsListEvent> = {
    LoadNewsScreenEvent: () => {
      // What stays is older by now, and says so.
      if (this.state.data) this.change({});
      return this.revalidate(this.services.news.news(this.services.categoryId));
    },

    LoadMoreNewsEvent: async () => {
      // The sign of an earlier failure goes while it is tried again.
      if (this.state.error !== undefined) this.change({});
      this.change({ data: await this.services.news.loadMore(this.services.categoryId) });
    },
  };
}
