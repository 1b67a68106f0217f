import { useEffect, useState } from 'react';
import { routes } from '../../core/routing/routes';
import { useValue } from '../../core/state/useHolder';
import { Card } from '../../design/cards/Card';
import { ListRow } from '../../design/cards/ListRow';
import { Toggle } from '../../design/fields/Toggle';
import { Icon } from '../../design/icons/Icon';
import { languageName } from '../../l10n/languages';
import { useTexts } from '../../l10n/useTexts';
import type { DeviceSettings } from '../../platform/settings/deviceSettings';
import type { ThemeSetting } from '../../platform/settings/themeSetting';
import { systemNotifications } from '../../platform/systemNotifications';
import type { AuthService } from '../../session/model/authService';
import styles from './SettingsCard.module.css';

interface Props {
  readonly settings: Pick<DeviceSettings, 'isPushEnabled$' | 'enablePush'>;
  readonly themes: Pick<ThemeSetting, 'theme' | 'choose'>;
  /** The broker sends push messages. */
  readonly hasPushes: boolean;
  readonly lock: Pick<AuthService['lock'], 'hasCode' | 'isBiometricUsed$' | 'canUseBiometrics'>;
  readonly onOpen: (location: string) => void;
}

/** Settings of this device. */
export function SettingsCard({ settings, themes, lock, hasPushes, onOpen }: Props) {
  const { t, locale } = useTexts();
  const theme = useValue(themes.theme);
  const isBiometricUsed = useValue(lock.isBiometricUsed$);
  const [canUseBiometrics, setCanUseBiometrics] = useState(true);
  useEffect(() => void lock.canUseBiometrics().then(setCanUseBiometrics, () => undefined), [lock]);
  const isPushEnabled = useValue(settings.isPushEnabled$);
  const answer = useValue(systemNotifications.answer);

  const enablePush = (isEnabled: boolean): void => {
    void settings.enablePush(isEnabled);
    // Asks for the system's permission right after the user has switched notifications on.
    if (isEnabled) void systemNotifications.ask();
  };

  // The switch changes when the lock does, after the access code was confirmed.
  const askForBiometrics = (requestedBiometricsSetEnable: boolean): void =>
    onOpen(routes.accessCodeConfirmation.location({ behavior: 'set-biometrics', requestedBiometricsSetEnable }));

  return (
    <Card hasNoPadding>
      <ListRow
        start={<Icon name="moon" />}
        title={t('settings_screen_dark')}
        end={
          <Toggle
            label={t('settings_screen_dark')}
            value={theme === 'dark'}
            onChange={(isDark) => themes.choose(isDark ? 'dark' : 'light')}
          />
        }
      />
      <ListRow
        start={<Icon name="globe" />}
        title={<span className={styles.sentence}>{t('settings_screen_language')}</span>}
        end={languageName(locale, t)}
        hasArrow
        onPress={() => onOpen(routes.changeLanguage.location())}
      />
      {hasPushes && (
        <ListRow
          start={<Icon name="bell" />}
          title={t('settings_screen_notif')}
          subtitle={isPushEnabled && answer === 'denied' && t('notifications_blocked')}
          end={<Toggle label={t('settings_screen_notif')} value={isPushEnabled} onChange={enablePush} />}
        />
      )}
      <ListRow
        start={<Icon name="biometry" />}
        title={t('settings_screen_switch_biometrics')}
        subtitle={!canUseBiometrics && t('biometrics_unavailable')}
        end={
          <Toggle
            label={t('settings_screen_switch_biometrics')}
            value={isBiometricUsed}
            isDisabled={!lock.hasCode || !(canUseBiometrics || isBiometricUsed)}
            onChange={askForBiometrics}
          />
        }
      />
    </Card>
  );
}
