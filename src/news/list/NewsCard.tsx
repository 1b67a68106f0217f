import { memo } from 'react';
import { Skeleton } from '../../design/controls/Skeleton';
import type { NewsPost } from '../model/newsPost';
import { NewsPicture } from '../pieces/NewsPicture';
import { plainTitle } from '../pieces/plainTitle';
import styles from './NewsCard.module.css';

interface Props {
  readonly post: NewsPost;
  /** The first article, with a wide picture. */
  readonly isLarge?: boolean | undefined;
  readonly date: string | undefined;
  readonly onOpen: (post: NewsPost) => unknown;
}

export const NewsCard = memo(function NewsCard({ post, isLarge, date, onOpen }: Props) {
  const { title, media, createTime } = post;
  return (
    <button type="button" className={isLarge ? styles.large : styles.small} onClick={() => onOpen(post)}>
      <span className={styles.picture}>
        <NewsPicture media={media} width={isLarge ? 343 : 112} />
      </span>
      <span className={styles.texts}>
        <strong dir="auto">{plainTitle(title)}</strong>
        {date && <time dateTime={createTime?.toISOString()}>{date}</time>}
      </span>
    </button>
  );
});

export const NewsCardSkeleton = ({ isLarge }: Pick<Props, 'isLarge'>) => (
  <span className={isLarge ? styles.large : styles.small} aria-hidden="true">
    <span className={styles.picture}>
      <Skeleton height="100%" radius={0} />
    </span>
    <span className={styles.texts}>
      <span className={styles.lines}>
        <Skeleton height={14} />
        <Skeleton height={14} width="62%" />
      </span>
      <Skeleton height={12} width={72} />
    </span>
  </span>
);
