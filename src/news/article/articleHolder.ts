import type { Observable } from 'rxjs';
import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { NewsPost } from '../model/newsPost';
import type { NewsService } from '../model/newsService';

type ArticleEvent = { readonly type: 'LoadArticleEvent'; readonly postId: number };

interface Services {
  readonly postId: number;
  readonly news: Pick<NewsService, 'post' | 'preview'>;
  /** The network may be back. */
  readonly wakeUps: Observable<unknown>;
  readonly log: Logger;
}

/** One article. Data from the list is shown at once, the content follows. */
export class ArticleHolder extends StateHolder<ArticleEvent, NewsPost, Services> {
  protected readonly name = 'ArticleHolder';

  constructor(services: Services) {
    const { postId, news } = services;
    super(services, { data: news.post(postId).known ?? news.preview(postId) }, { type: 'LoadArticleEvent', postId });
    this.follow(services.wakeUps, () => ({ type: 'LoadArticleEvent', postId }));
  }

  protected readonly handlers: Handlers<ArticleEvent> = {
    LoadArticleEvent: ({ postId }) => this.revalidate(this.services.news.post(postId)),
  };
}
