import { useMemo, useState } from 'react';
import { useService } from '../../core/services';
import { useMinute } from '../../core/state/useMinute';
import { useQuery } from '../../core/state/useQuery';
import { Card } from '../../design/cards/Card';
import { Copies } from '../../design/cards/Copies';
import { Button } from '../../design/controls/Button';
import { EmptyView } from '../../design/feedback/EmptyView';
import { StateView } from '../../design/feedback/StateView';
import { useLoadMore } from '../../design/paging/useLoadMore';
import { formatAge } from '../../l10n/dates';
import { useTexts } from '../../l10n/useTexts';
import { hasMorePages, type NewsPages, postsIn } from '../model/newsPages';
import type { NewsPost } from '../model/newsPost';
import { NewsService } from '../model/newsService';
import { NewsCard, NewsCardSkeleton } from './NewsCard';
import styles from './NewsList.module.css';

interface Props {
  readonly categoryId: number;
  readonly onOpen: (post: NewsPost) => unknown;
}

/** News of one category, with infinite scrolling. */
export function NewsList({ categoryId, onOpen }: Props) {
  const news = useService(NewsService);
  const query = news.news(categoryId);
  const [isCutOff, setCutOff] = useState(false);
  const loadMore = async (): Promise<void> => {
    setCutOff(false);
    await news.loadMore(categoryId).catch(() => setCutOff(true));
  };
  return (
    <StateView state={useQuery(query)} loading={<NewsListSkeleton />} onRetry={query.load}>
      {(pages) => <Posts pages={pages} isCutOff={isCutOff} onLoadMore={loadMore} onOpen={onOpen} />}
    </StateView>
  );
}

interface PostsProps extends Pick<Props, 'onOpen'> {
  readonly pages: NewsPages;
  /** The next page could not be loaded. */
  readonly isCutOff: boolean;
  readonly onLoadMore: () => Promise<void>;
}

function Posts({ pages, isCutOff, onLoadMore, onOpen }: PostsProps) {
  const { t } = useTexts();
  const now = useMinute();
  const [first, ...others] = useMemo(() => postsIn(pages), [pages]);
  const hasMore = hasMorePages(pages);
  const end = useLoadMore(onLoadMore, hasMore);
  if (!first) return <EmptyView icon="insights" text={t('empty_news_list_message')} />;
  return (
    <div className={styles.list}>
      <NewsCard
        key={first.id}
        isLarge
        post={first}
        date={first.createTime && formatAge(first.createTime, now, 1, 'dateTime')}
        onOpen={onOpen}
      />
      {(others.length > 0 || hasMore) && (
        <Card hasNoPadding>
          {others.map((post) => (
            <NewsCard key={post.id} post={post} date={post.createTime && formatAge(post.createTime, now, 1, 'date')} onOpen={onOpen} />
          ))}
          {hasMore && !isCutOff && (
            <div ref={end}>
              <NewsCardSkeleton />
            </div>
          )}
        </Card>
      )}
      {isCutOff && (
        <Button variant="text" icon="refresh" onPress={onLoadMore}>
          {t('error_load_again')}
        </Button>
      )}
      {!hasMore && <p className={styles.end}>{t('news_pull_nodata')}</p>}
    </div>
  );
}

export const NewsListSkeleton = () => (
  <div className={styles.list} aria-hidden="true">
    <NewsCardSkeleton isLarge />
    <Card hasNoPadding>
      <Copies count={5}>
        <NewsCardSkeleton />
      </Copies>
    </Card>
  </div>
);
