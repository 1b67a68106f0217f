import type { Observable } from 'rxjs';
import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { NewsCategory } from '../model/newsCategory';
import type { NewsService } from '../model/newsService';

type NewsEvent = { readonly type: 'LoadNewsEvent' };

interface Services {
  readonly categories: ReturnType<NewsService['categories']>;
  /** The network may be back, and there may be news. */
  readonly wakeUps: Observable<unknown>;
  readonly log: Logger;
}

/** Categories of the news. */
export class NewsHolder extends StateHolder<NewsEvent, readonly NewsCategory[], Services> {
  protected readonly name = 'NewsHolder';

  constructor(services: Services) {
    super(services, { data: services.categories.known }, { type: 'LoadNewsEvent' });
    this.follow(services.wakeUps, () => ({ type: 'LoadNewsEvent' }));
  }

  protected readonly handlers: Handlers<NewsEvent> = {
    LoadNewsEvent: () => this.revalidate(this.services.categories),
  };
}
