import { useCallback, useEffect } from 'react';
import { Loggers } from '../../core/log/loggers';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/state/useHolder';
import { useMinute } from '../../core/state/useMinute';
import { useQuery } from '../../core/state/useQuery';
import { Copies } from '../../design/cards/Copies';
import { Button } from '../../design/controls/Button';
import { IconButton } from '../../design/controls/IconButton';
import { EmptyView } from '../../design/feedback/EmptyView';
import { StateView } from '../../design/feedback/StateView';
import { PageLayer } from '../../design/layers/PageLayer';
import { Screen } from '../../design/page/Screen';
import { useLoadMore } from '../../design/paging/useLoadMore';
import { useTexts } from '../../l10n/useTexts';
import { NotificationsService } from '../model/notificationsService';
import { AllowNotifications } from './AllowNotifications';
import styles from './NotificationsScreen.module.css';
import { NotificationTile, NotificationTileSkeleton } from './NotificationTile';
import { NotificationsHolder } from './notificationsHolder';
import { OpenedNotification } from './OpenedNotification';

interface Props {
  readonly isOpen: boolean;
  readonly onClose: () => void;
}

/** The user's notifications, above the current page. */
export function NotificationsScreen({ isOpen, onClose }: Props) {
  const { t } = useTexts();
  return (
    <PageLayer isOpen={isOpen} onClose={onClose} label={t('notifications_list_title')}>
      <Screen title={t('notifications_list_title')} actions={<IconButton icon="close" label={t('label_close')} onPress={onClose} />}>
        <NotificationsList />
      </Screen>
    </PageLayer>
  );
}

function NotificationsList() {
  const notifications = useService(NotificationsService);
  const log = useService(Loggers).get('flowNotifications');
  const { t } = useTexts();
  const holder = useHolder(() => new NotificationsHolder({ notifications, log }));
  const { opened, isCutOff = false } = useHolderState(holder).data ?? {};
  const state = useQuery(notifications);
  const { add } = holder;
  const now = useMinute();
  const hasMore = state.data?.hasMore ?? false;
  const end = useLoadMore(() => add({ type: 'LoadNextPageNotificationsEvent' }), hasMore);
  useEffect(() => {
    notifications.isListOpen$.next(true);
    return () => notifications.isListOpen$.next(false);
  }, [notifications]);
  const open = useCallback((id: string) => add({ type: 'OpenNotificationEvent', id }), [add]);

  return (
    <StateView state={state} loading={<Loading />} onRetry={notifications.load}>
      {({ items }) => (
        <>
          {items.length === 0 && <EmptyView icon="bell" text={t('notifications_list_is_empty')} />}
          <div className={styles.list}>
            <AllowNotifications />
            {items.map((item) => (
              <NotificationTile key={item.id} item={item} now={now} onOpen={open} />
            ))}
            {hasMore && !isCutOff && (
              <div ref={end}>
                <NotificationTileSkeleton />
              </div>
            )}
            {isCutOff && (
              <Button variant="text" icon="refresh" onPress={() => add({ type: 'LoadNextPageNotificationsEvent' })}>
                {t('error_load_again')}
              </Button>
            )}
          </div>
          <OpenedNotification item={opened} onClose={() => add({ type: 'CloseNotificationEvent' })} />
        </>
      )}
    </StateView>
  );
}

const Loading = () => (
  <div className={styles.list}>
    <Copies count={8}>
      <NotificationTileSkeleton />
    </Copies>
  </div>
);
