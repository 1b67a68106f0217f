import { filter, firstValueFrom, map } from 'rxjs';
import { AccountsService } from '../accounts/model/accountsService';
import { AmountVisibility } from '../accounts/model/amountVisibility';
import { HttpClient } from '../backend/http/httpClient';
import { ServiceKey } from '../core/container';
import type { UserFeature } from '../core/feature';
import { Loggers } from '../core/log/loggers';
import { PushMessages } from '../platform/pushMessages';
import { maskMoney } from './model/maskMoney';
import { NotificationsService } from './model/notificationsService';
import { PushServiceKey } from './push/feature';

const PushLinkKey = new ServiceKey<{ dispose(): void }>('PushLink');

export const notifications: UserFeature = {
  name: 'Notifications',
  register(container) {
    container.singleton(PushMessages, () => new PushMessages());
    container.singleton(
      NotificationsService,
      () => new NotificationsService(container.get(HttpClient), container.get(Loggers).get('flowNotifications')),
    );
    container.singleton(PushLinkKey, () => {
      const service = container.get(NotificationsService);
      const messages = container.get(PushMessages);
      const { accounts } = container.get(AccountsService);
      let isOver = false;
      let detach = (): void => undefined;
      const hasAccount = async (accountNumber: string): Promise<boolean> => {
        // The list is also empty before it is loaded.
        const isLoaded = filter((list: typeof accounts.value, index) => index > 0 || list.length > 0);
        const list = await firstValueFrom(accounts.pipe(isLoaded), { defaultValue: [] });
        return list.some(({ number }) => number === accountNumber);
      };
      const { isShown$ } = container.get(AmountVisibility);
      const hideAmounts = (text: string): string => (isShown$.value ? text : maskMoney(text));
      let hasCard = (): boolean => false;
      // The message on screen may have been read in another tab or on another device.
      messages.refreshes.subscribe((message) => void service.catchUp(message === undefined && hasCard()));
      void container.get(PushServiceKey).then((pushes) => {
        const { markRead, isListOpen$, states } = service;
        const readIds = states.pipe(map(({ data }) => new Set(data?.items.filter(({ isRead }) => isRead).map(({ id }) => id))));
        if (!pushes || isOver) return;
        hasCard = () => pushes.card.value !== undefined;
        detach = pushes.attach({ hasAccount, markRead, hideAmounts, messages, isListOpen$, readIds });
      });
      return {
        dispose() {
          isOver = true;
          detach();
        },
      };
    });
  },
  // Messages arrive whether or not a page shows the bell.
  whenStarted: (container) => container.get(PushLinkKey),
};
