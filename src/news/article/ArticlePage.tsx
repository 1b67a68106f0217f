import { isWebAddress } from '../../core/routing/isWebAddress';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useQuery } from '../../core/state/useQuery';
import { IconButton } from '../../design/controls/IconButton';
import { Skeleton } from '../../design/controls/Skeleton';
import { copyText } from '../../design/feedback/copyText';
import { ErrorView } from '../../design/feedback/ErrorView';
import { MissingView } from '../../design/feedback/MissingView';
import { PageTitle } from '../../design/page/PageTitle';
import { Screen } from '../../design/page/Screen';
import { formatDate } from '../../l10n/dates';
import { useTexts } from '../../l10n/useTexts';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { share } from '../../platform/share';
import { NewsNotFoundException } from '../model/newsNotFoundException';
import type { NewsPost } from '../model/newsPost';
import { NewsService } from '../model/newsService';
import { NewsPicture } from '../pieces/NewsPicture';
import { plainTitle } from '../pieces/plainTitle';
import { ArticleBody } from './ArticleBody';
import styles from './ArticlePage.module.css';

/** One article. */
export function ArticlePage({ params: { postId } }: PageProps<typeof routes.article>) {
  const navigation = useService(NavigationKey);
  const news = useService(NewsService);
  const configuration = useService(RemoteConfiguration);
  const build = useService(AppConfiguration);
  const { t } = useTexts();
  const query = news.post(postId);
  const { data, error: failure } = useQuery(query);
  // Data from the list is shown at once, the content follows.
  const post = data ?? news.preview(postId);

  const url = post?.url;
  const canShare = url !== undefined && isWebAddress(url) && configuration.bool('news_sharing_button');
  const shareArticle = async (): Promise<void> => {
    if (!post || !url) return;
    if (!(await share({ title: plainTitle(post.title), url }))) await copyText(url, t('link_copied_to_clipboard'));
  };

  const rest =
    post?.content !== undefined ? (
      <ArticleBody html={post.content} url={url} placeholder={build.service('articlePlaceholder')} />
    ) : failure === undefined ? (
      <TextSkeleton />
    ) : failure instanceof NewsNotFoundException ? (
      <MissingView onLeave={() => navigation.pop()} />
    ) : (
      <ErrorView failure={failure} onRetry={query.load} />
    );
  return (
    <Screen
      onBack={() => navigation.pop()}
      actions={canShare && <IconButton icon="share" label={t('label_share')} onPress={shareArticle} />}
      hasNoPadding
    >
      <article className={styles.article}>
        {post ? <Head post={post} /> : failure === undefined && <HeadSkeleton />}
        {rest}
      </article>
    </Screen>
  );
}

function Head({ post: { title, media, createTime } }: { readonly post: NewsPost }) {
  // Renders again when the language changes, for the date.
  useTexts();
  return (
    <>
      {media.length > 0 && (
        <div className={styles.picture}>
          <NewsPicture media={media} width={375} />
        </div>
      )}
      <PageTitle className={styles.title} dir="auto">
        {plainTitle(title)}
      </PageTitle>
      {createTime && (
        <time className={styles.date} dateTime={createTime.toISOString()}>
          {formatDate(createTime, 'dateTime')}
        </time>
      )}
    </>
  );
}

const HeadSkeleton = () => (
  <>
    <div className={styles.picture}>
      <Skeleton height="100%" radius={0} />
    </div>
    <div className={styles.lines} aria-hidden="true">
      <Skeleton height={24} />
      <Skeleton height={24} width="68%" />
      <Skeleton height={14} width={110} />
    </div>
  </>
);

const TextSkeleton = () => (
  <div className={styles.lines} aria-hidden="true">
    {['100%', '94%', '98%', '60%', '100%', '90%', '72%'].map((width, line) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: lines that never change
      <Skeleton key={line} width={width} />
    ))}
  </div>
);
