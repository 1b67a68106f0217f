import { useCallback, useEffect, useState } from 'react';
import { wakeUps } from '../../core/async/wakeUps';
import type { Logger } from '../../core/log/logger';
import { Loggers } from '../../core/log/loggers';
import { type Navigation, NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/state/useHolder';
import { PillTabBar } from '../../design/controls/PillTabBar';
import { PillTabBarSkeleton } from '../../design/controls/PillTabBarSkeleton';
import { EmptyView } from '../../design/feedback/EmptyView';
import { StateView } from '../../design/feedback/StateView';
import { PageTitle } from '../../design/page/PageTitle';
import { SidePages } from '../../design/paging/SidePages';
import { localeName } from '../../l10n/locale';
import { useTexts } from '../../l10n/useTexts';
import type { NewsCategory } from '../model/newsCategory';
import type { NewsPost } from '../model/newsPost';
import { NewsService } from '../model/newsService';
import styles from './InsightsPage.module.css';
import { NewsList, NewsListSkeleton } from './NewsList';
import { NewsHolder } from './newsHolder';

/** News by category. */
export function InsightsPage({ params }: PageProps<typeof routes.insights>) {
  const news = useService(NewsService);
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowInsights');
  const { t, locale } = useTexts();
  return (
    <main className={styles.page}>
      <header data-bar>
        <PageTitle className={styles.title}>{t('insights_title')}</PageTitle>
      </header>
      {/* The news depend on the language. */}
      <News key={localeName(locale)} {...{ news, navigation, log, params }} />
    </main>
  );
}

interface Props extends Pick<PageProps<typeof routes.insights>, 'params'> {
  readonly news: NewsService;
  readonly navigation: Navigation;
  readonly log: Logger;
}

function News(props: Props) {
  const { t } = useTexts();
  const holder = useHolder(() => new NewsHolder({ categories: props.news.categories(), wakeUps, log: props.log }));
  const loading = (
    <>
      <PillTabBarSkeleton />
      <NewsListSkeleton />
    </>
  );
  return (
    <StateView state={useHolderState(holder)} loading={loading} onRetry={() => holder.add({ type: 'LoadNewsEvent' })}>
      {(categories) =>
        categories.length > 0 ? (
          <Categories categories={categories} {...props} />
        ) : (
          <EmptyView icon="insights" text={t('empty_news_list_message')} />
        )
      }
    </StateView>
  );
}

function Categories({ categories, news, navigation, log, params }: Props & { readonly categories: readonly NewsCategory[] }) {
  const { t, message } = useTexts();
  const [selectedId, setSelectedId] = useState(params.categoryId);
  // Pressing the tab again opens the same address, which resets the page.
  useEffect(() => setSelectedId(params.categoryId), [params]);
  const selected = Math.max(
    0,
    categories.findIndex(({ id }) => id === selectedId),
  );

  const select = (categoryId: number | undefined): void => {
    setSelectedId(categoryId);
    navigation.rename(routes.insights.location({ categoryId }));
  };
  const open = useCallback(({ id }: NewsPost) => void navigation.push(routes.article.location({ postId: id })), [navigation]);

  return (
    <>
      <PillTabBar
        tabs={categories.map(({ id, name }) => ({ value: id, label: message(name) }))}
        selected={categories[selected]?.id ?? 0}
        onSelect={select}
        label={t('insights_title')}
      />
      <SidePages
        pages={categories.map(({ id }) => ({
          key: id,
          content: <NewsList categoryId={id} news={news} log={log} onOpen={open} />,
        }))}
        selected={selected}
        onSelect={(index) => select(categories[index]?.id)}
        placeholder={<NewsListSkeleton />}
      />
    </>
  );
}
