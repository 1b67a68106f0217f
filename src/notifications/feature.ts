import { filter, firstValueFrom, map } from 'rxjs';
import { AccountsService } from '../accounts/model/accountsService';
import { HttpClient } from '../backend/http/httpClient';
import { ServiceKey } from '../core/container';
import type { UserFeature } from '../core/feature';
import { Loggers } from '../core/log/loggers';
import { TransactionsService } from '../money/model/transactionsService';
import { UserService } from '../session/model/userService';
import { NotificationsService } from './model/notificationsService';
import { PushServiceKey } from './push/feature';

const PushLinkKey = new ServiceKey<{ dispose(): void }>('PushLink');

export const notifications: UserFeature = {
  name: 'Notifications',
  register(container) {
    container.singleton(
      NotificationsService,
      () => new NotificationsService(container.get(HttpClient), container.get(Loggers).get('flowNotifications')),
    );

    // Created at sign-in: messages arrive whether or not a page shows the bell.
    container.asyncSingleton(PushLinkKey, async () => {
      const service = container.get(NotificationsService);
      const users = container.get(UserService);
      const log = container.get(Loggers).get('flowNotifications');
      const { accounts } = container.get(AccountsService);
      let isOver = false;
      let detach = (): void => undefined;
      const hasAccount = async (accountNumber: string): Promise<boolean> => {
        // The list is also empty before it is loaded.
        const isLoaded = filter((list: typeof accounts.value, index) => index > 0 || list.length > 0);
        const list = await firstValueFrom(accounts.pipe(isLoaded), { defaultValue: [] });
        return list.some(({ number }) => number === accountNumber);
      };
      let hasCard = (): boolean => false;
      /** The message may be about the user's status, so the user is reloaded too. */
      const refresh = (accountNumber: string | undefined): void => {
        // The message on screen may have been read in another tab or on another device.
        void service.catchUp(hasCard());
        users.refresh().catch((error: unknown) => log.info(`The client is not refreshed: ${error}`, 'PushLink'));
        // Later steps of a movement do not change the balance, so its history has to be refreshed here.
        if (accountNumber !== undefined) container.get(TransactionsService).moved(accountNumber);
      };
      void container.get(PushServiceKey).then((pushes) => {
        const { markRead, isListOpen$, list } = service;
        const readIds = list.pipe(map((known) => new Set(known?.items.filter(({ isRead }) => isRead).map(({ id }) => id))));
        if (!pushes || isOver) return;
        hasCard = () => pushes.card.value !== undefined;
        detach = pushes.attach({ hasAccount, markRead, refresh, isListOpen$, readIds });
      });
      return {
        dispose() {
          isOver = true;
          detach();
        },
      };
    });
  },
};
