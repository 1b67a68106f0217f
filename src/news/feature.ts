import { HttpClient } from '../backend/http/httpClient';
import { NamedStores } from '../backend/storage/namedStores';
import type { UserFeature } from '../core/feature';
import { Loggers } from '../core/log/loggers';
import { Texts } from '../l10n/texts';
import { NewsService } from './model/newsService';

export const news: UserFeature = {
  name: 'News',
  register(container) {
    container.singleton(
      NewsService,
      () =>
        new NewsService({
          client: container.get(HttpClient),
          store: container.get(NamedStores).open('NewsPersistent'),
          locale: () => container.get(Texts).locale.value,
          log: container.get(Loggers).get('serviceNews'),
        }),
    );
  },
  whenStarted: (container) => container.get(NewsService).prefetch(),
};
