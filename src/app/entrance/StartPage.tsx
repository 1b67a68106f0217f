import { useEffect } from 'react';
import { appVersion, buildVersion } from '../../core/application';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { Button } from '../../design/controls/Button';
import { Icon } from '../../design/icons/Icon';
import { Logo } from '../../design/icons/Logo';
import { PageTitle } from '../../design/page/PageTitle';
import { ToastPlace } from '../../design/toastPlace/ToastPlace';
import { languageName } from '../../l10n/languages';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { Countries } from '../../platform/countries/countries';
import { whenIdle } from '../../platform/whenIdle';

import styles from './StartPage.module.css';

export function StartPage() {
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const countries = useService(Countries);
  const { t, locale } = useTexts();

  useEffect(() => {
    // Prefetches both next pages and the user's country.
    whenIdle()
      .then(() =>
        Promise.all([countries.locate(), import('../../session/registration/ContactsPage'), import('../../session/login/LoginPage')]),
      )
      .catch(() => undefined);
  }, [countries]);

  const getStarted = (): void => {
    analytics.logEvent('register_clicked', { flow_initiated_from: 'Start screen' });
    void navigation.push(routes.registration.location());
  };
  return (
    <main className={styles.page}>
      <button
        id="locale_btn"
        type="button"
        className={styles.language}
        onClick={() => void navigation.push(routes.changeLanguage.location())}
      >
        {languageName(locale, t)}
        <Icon name="chevronDown" size={18} />
      </button>
      <div className={styles.brand}>
        <PageTitle>
          <Logo height={56} />
        </PageTitle>
        <p className={styles.description}>{t('start_description')}</p>
      </div>
      <ToastPlace />
      <div className={styles.actions}>
        <Button id="start_started_btn" onPress={getStarted}>
          {t('start_started')}
        </Button>
        <Button id="start_signin_btn" variant="outlined" onPress={() => void navigation.push(routes.login.location())}>
          {t('start_signin')}
        </Button>
      </div>
      <small className={styles.version}>
        v.{appVersion} ({buildVersion})
      </small>
    </main>
  );
}
