import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { Notification } from '../model/notification';
import type { NotificationsService } from '../model/notificationsService';

type NotificationsEvent =
  | { readonly type: 'LoadNextPageNotificationsEvent' }
  /** Events are logged, so they contain only the id. */
  | { readonly type: 'OpenNotificationEvent'; readonly id: string }
  | { readonly type: 'CloseNotificationEvent' };

interface NotificationsData {
  /** The notification that is open. */
  readonly opened: Notification | undefined;
  /** The next page could not be loaded. */
  readonly isCutOff: boolean;
}

interface Services {
  readonly notifications: Pick<NotificationsService, 'states' | 'loadMore' | 'markRead'>;
  readonly log: Logger;
}

/** What the user does with the list of notifications. */
export class NotificationsHolder extends StateHolder<NotificationsEvent, NotificationsData, Services> {
  protected readonly name = 'NotificationsListViewModel';

  constructor(services: Services) {
    super(services, { data: { opened: undefined, isCutOff: false } });
  }

  protected readonly handlers: Handlers<NotificationsEvent> = {
    LoadNextPageNotificationsEvent: async () => {
      this.changeData({ isCutOff: false });
      try {
        await this.services.notifications.loadMore();
      } catch (error) {
        this.changeData({ isCutOff: true });
        throw error;
      }
    },

    OpenNotificationEvent: ({ id }) => {
      const { notifications } = this.services;
      notifications.markRead(id);
      this.changeData({ opened: notifications.states.value.data?.items.find((item) => item.id === id) });
    },

    CloseNotificationEvent: () => this.changeData({ opened: undefined }),
  };
}
