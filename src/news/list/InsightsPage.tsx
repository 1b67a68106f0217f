import { useCallback, useEffect, useState } from 'react';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useQuery } from '../../core/state/useQuery';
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

type Props = Pick<PageProps<typeof routes.insights>, 'params'>;

/** News by category. */
export function InsightsPage({ params }: Props) {
  const { t, locale } = useTexts();
  return (
    <main className={styles.page}>
      <header data-bar>
        <PageTitle className={styles.title}>{t('insights_title')}</PageTitle>
      </header>
      {/* The news depend on the language. */}
      <News key={localeName(locale)} params={params} />
    </main>
  );
}

function News({ params }: Props) {
  const { t } = useTexts();
  const query = useService(NewsService).categories();
  const loading = (
    <>
      <PillTabBarSkeleton />
      <NewsListSkeleton />
    </>
  );
  return (
    <StateView state={useQuery(query)} loading={loading} onRetry={query.load}>
      {(categories) =>
        categories.length > 0 ? (
          <Categories categories={categories} params={params} />
        ) : (
          <EmptyView icon="insights" text={t('empty_news_list_message')} />
        )
      }
    </StateView>
  );
}

function Categories({ categories, params }: Props & { readonly categories: readonly NewsCategory[] }) {
  const navigation = useService(NavigationKey);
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
          content: <NewsList categoryId={id} onOpen={open} />,
        }))}
        selected={selected}
        onSelect={(index) => select(categories[index]?.id)}
        placeholder={<NewsListSkeleton />}
      />
    </>
  );
}
