import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { Notification } from '../model/notification';
import type { NotificationList, NotificationsService } from '../model/notificationsService';

type NotificationsEvent =
  | { readonly type: 'LoadNotificationsEvent' }
  | { readonly type: 'LoadNextPageNotificationsEvent' }
  | { readonly type: 'ListChangedEvent'; readonly list: NotificationList | undefined }
  /** Events are logged, so they contain only the id. */
  | { readonly type: 'OpenNotificationEvent'; readonly id: string }
  | { readonly type: 'CloseNotificationEvent' };

interface NotificationsData extends NotificationList {
  /** The notification that is open. */
  readonly opened: Notification | undefined;
  /** The next page could not be loaded. */
  readonly isCutOff: boolean;
}

interface Services {
  readonly notifications: Pick<NotificationsService, 'list' | 'refresh' | 'loadMore' | 'markRead'>;
  readonly log: Logger;
}

export class NotificationsHolder extends StateHolder<NotificationsEvent, NotificationsData, Services> {
  protected readonly name = 'NotificationsListViewModel';

  constructor(services: Services) {
    const list = services.notifications.list.value;
    super(services, list ? { data: { ...list, opened: undefined, isCutOff: false } } : { isLoading: true }, {
      type: 'LoadNotificationsEvent',
    });
    this.follow(services.notifications.list, (changed) => ({ type: 'ListChangedEvent', list: changed }));
  }

  protected readonly handlers: Handlers<NotificationsEvent> = {
    LoadNotificationsEvent: async () => {
      if (!this.state.data) this.change({ isLoading: true });
      await this.services.notifications.refresh();
    },

    LoadNextPageNotificationsEvent: async () => {
      this.changeData({ isCutOff: false });
      try {
        await this.services.notifications.loadMore();
      } catch (error) {
        this.changeData({ isCutOff: true });
        throw error;
      }
    },

    ListChangedEvent: ({ list }) => {
      if (list) this.change({ isLoading: false, data: { ...list, opened: this.state.data?.opened, isCutOff: false } });
    },

    OpenNotificationEvent: ({ id }) => {
      this.services.notifications.markRead(id);
      this.changeData({ opened: this.state.data?.items.find((item) => item.id === id) });
    },

    CloseNotificationEvent: () => this.changeData({ opened: undefined }),
  };
}
