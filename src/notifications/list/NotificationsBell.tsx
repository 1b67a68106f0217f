import { type ComponentType, useEffect, useState } from 'react';
import { fetchCode } from '../../core/async/fetchCode';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { IconButton } from '../../design/controls/IconButton';
import { toasts } from '../../design/feedback/toasts';
import { useTexts } from '../../l10n/useTexts';
import { NotificationsService } from '../model/notificationsService';

/** Opens the notifications and shows the number of unread ones. */
export function NotificationsBell() {
  const service = useService(NotificationsService);
  const unread = useValue(service.unread);
  const [isOpen, setOpen] = useState(false);
  const [Screen, setScreen] = useState<ComponentType<{ isOpen: boolean; onClose: () => void }>>();
  const { t } = useTexts();
  useEffect(() => void service.catchUp(), [service]);

  const open = async (): Promise<void> => {
    try {
      const { NotificationsScreen } = await fetchCode(() => import('./NotificationsScreen'));
      setScreen(() => NotificationsScreen);
      setOpen(true);
    } catch (error) {
      toasts.fail(error);
    }
  };

  return (
    <>
      <IconButton icon={unread > 0 ? 'bellFilled' : 'bell'} label={t('notifications_list_title')} count={unread} onPress={open} />
      {Screen && <Screen isOpen={isOpen} onClose={() => setOpen(false)} />}
    </>
  );
}
