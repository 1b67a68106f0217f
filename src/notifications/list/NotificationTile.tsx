import { memo } from 'react';
import { Skeleton } from '../../design/controls/Skeleton';
import { SpokenText } from '../../design/text/SpokenText';
import { formatAge } from '../../l10n/dates';
import { useTexts } from '../../l10n/useTexts';
import { type Notification, notificationLanguage } from '../model/notification';
import { NotificationText } from './NotificationText';
import styles from './NotificationTile.module.css';

interface Props {
  readonly item: Notification;
  readonly now: Date;
  readonly onOpen: (id: string) => unknown;
}

export const NotificationTile = memo(function NotificationTile({ item, now, onOpen }: Props) {
  const { t } = useTexts();
  return (
    <button type="button" className={styles.tile} data-unread={!item.isRead || undefined} onClick={() => onOpen(item.id)}>
      <span className={styles.head}>
        <strong dir="auto" lang={notificationLanguage}>
          {item.source}
        </strong>
        <time dateTime={item.date.toISOString()}>{formatAge(item.date, now, 3, 'date')}</time>
      </span>
      <span className={styles.content} dir="auto" lang={notificationLanguage}>
        <NotificationText>{item.content}</NotificationText>
      </span>
      {!item.isRead && <SpokenText>{t('label_unread')}</SpokenText>}
    </button>
  );
});

export const NotificationTileSkeleton = () => (
  <div className={styles.tile} aria-hidden="true">
    <span className={styles.head}>
      <Skeleton width={112} height={16} />
      <Skeleton width={64} height={12} />
    </span>
    <Skeleton height={32} />
  </div>
);
