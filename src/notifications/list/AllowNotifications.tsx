import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import { DeviceSettings } from '../../platform/settings/deviceSettings';
import { systemNotifications } from '../../platform/systemNotifications';
import styles from './AllowNotifications.module.css';

/** Asks for permission to show system notifications. Disappears after the first answer. */
export function AllowNotifications() {
  const isEnabled = useValue(useService(DeviceSettings).isPushEnabled$);
  const answer = useValue(systemNotifications.answer);
  const { t } = useTexts();
  if (!isEnabled || answer !== 'default') return null;
  return (
    <section className={styles.offer}>
      <Icon name="bell" />
      <p>{t('notifications_allow_text')}</p>
      <Button variant="text" size="small" onPress={systemNotifications.ask}>
        {t('notifications_allow_button')}
      </Button>
    </section>
  );
}
