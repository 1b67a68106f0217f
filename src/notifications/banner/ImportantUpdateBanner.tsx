import { HttpClient } from '../../backend/http/httpClient';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { useIsMounted } from '../../core/state/useIsMounted';
import { toasts } from '../../design/feedback/toasts';
import { Icon } from '../../design/icons/Icon';
import { busy } from '../../design/page/busy';
import { useTexts } from '../../l10n/useTexts';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { findWebPage } from '../../platform/webPages';
import { UserService } from '../../session/model/userService';
import styles from './ImportantUpdateBanner.module.css';

const malaysia = 367;

/** Notice for residents of Malaysia, if the broker has enabled it. */
export function ImportantUpdateBanner() {
  const user = useValue(useService(UserService).user);
  const configuration = useService(RemoteConfiguration);
  const client = useService(HttpClient);
  const navigation = useService(NavigationKey);
  const { t, locale } = useTexts();
  const isMounted = useIsMounted();
  useValue(configuration.entries);
  if (user?.residenceCountryId !== malaysia || !configuration.bool('malaysia_discontinue_banner_enabled')) return null;

  const open = async (): Promise<void> => {
    const page =
      locale.language === 'ms' ? 'ms/announcement/notis-keluar-dari-malaysia/' : 'announcement/notice-on-exit-from-malaysian-markets/';
    try {
      const initialUrl = await busy.during(() => findWebPage(client, 'content', page));
      if (!isMounted.current) return;
      // With an `extra`, because the page may be on a site that the configuration does not name.
      void navigation.push(routes.browser.location({ initialUrl, goBackProps: true }), {});
    } catch (error) {
      if (isMounted.current) toasts.fail(error);
    }
  };

  return (
    <button type="button" className={styles.banner} onClick={open}>
      <Icon name="alert" />
      <span className={styles.texts}>
        <strong>{t('important_update')}</strong>
        <span>
          {t('discontinuation_services_malaysia')} <b>{t('view_details')}</b>
        </span>
      </span>
    </button>
  );
}
