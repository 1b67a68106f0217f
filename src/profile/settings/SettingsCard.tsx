import { useEffect, useState } from 'react';
import { isStoreBuild } from '../../core/application';
import { isIPhone } from '../../core/isIPhone';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Card } from '../../design/cards/Card';
import { ListRow } from '../../design/cards/ListRow';
import { Toggle } from '../../design/fields/Toggle';
import { Icon } from '../../design/icons/Icon';
import { languageName } from '../../l10n/languages';
import { useTexts } from '../../l10n/useTexts';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { DeviceSettings } from '../../platform/settings/deviceSettings';
import { ThemeSetting } from '../../platform/settings/themeSetting';
import { systemNotifications } from '../../platform/systemNotifications';
import { AuthService } from '../../session/model/authService';
import styles from './SettingsCard.module.css';

/** Settings of this device. */
export function SettingsCard() {
  const settings = useService(DeviceSettings);
  const themes = useService(ThemeSetting);
  const { lock } = useService(AuthService);
  const navigation = useService(NavigationKey);
  const build = useService(AppConfiguration);
  const configuration = useService(RemoteConfiguration);
  const { t, locale } = useTexts();
  const theme = useValue(themes.theme);
  const isBiometricUsed = useValue(lock.isBiometricUsed$);
  const [canUseBiometrics, setCanUseBiometrics] = useState(true);
  useEffect(() => void lock.canUseBiometrics().then(setCanUseBiometrics, () => undefined), [lock]);
  const isPushEnabled = useValue(settings.isPushEnabled$);
  const answer = useValue(systemNotifications.answer);
  // iPhones offer notifications only to apps on the home screen, and delete what others have stored.
  const needsHomeScreen = answer === 'unsupported' && isIPhone() && !isStoreBuild;
  useValue(configuration.entries);
  const hasPushes = build.service('push') !== '' && configuration.bool('has_to_register_for_pushes');

  const enablePush = async (isEnabled: boolean): Promise<void> => {
    // Asks for the system's permission right after the user has switched notifications on.
    if (isEnabled) await systemNotifications.ask();
    const hasAnswer = systemNotifications.answer.value !== 'default';
    // Without an answer the switch stays off, and so do the messages in the app. The user's other devices go on.
    await settings.enablePush(isEnabled && hasAnswer, hasAnswer);
  };

  // The switch changes when the lock does, after the access code was confirmed.
  const askForBiometrics = (requestedBiometricsSetEnable: boolean): void =>
    void navigation.push(routes.accessCodeConfirmation.location({ behavior: 'set-biometrics', requestedBiometricsSetEnable }));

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
        onPress={() => navigation.push(routes.changeLanguage.location())}
      />
      {hasPushes && (
        <ListRow
          start={<Icon name="bell" />}
          title={t('settings_screen_notif')}
          subtitle={
            needsHomeScreen ? t('notifications_need_home_screen') : isPushEnabled && answer === 'denied' && t('notifications_blocked')
          }
          // Off until the phone has been asked: a press asks it.
          end={<Toggle label={t('settings_screen_notif')} value={isPushEnabled && answer !== 'default'} onChange={enablePush} />}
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
