import { Outlet } from '@tanstack/react-router';
import { HeaderEnd } from '../../accounts/list/headerEnd';
import { AccountsService } from '../../accounts/model/accountsService';
import { noAccount } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { classes } from '../../design/classes';
import { Icon } from '../../design/icons/Icon';
import { ToastPlace } from '../../design/toastPlace/ToastPlace';
import { useTexts } from '../../l10n/useTexts';
import { NotificationsBell } from '../../notifications/list/NotificationsBell';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { AppNavigation } from '../navigation/appNavigation';
import { useTemplate } from '../navigation/useTemplate';
import styles from './HomeFrame.module.css';
import { bottomNavigationTabs, selectedTab, tabLocation } from './tabs';

const bell = <NotificationsBell />;

/** Frame of the signed-in area: a page with the tabs below. */
export function HomeFrame() {
  const navigation = useService(AppNavigation);
  const configuration = useService(RemoteConfiguration);
  const selectedId = useValue(useService(AccountsService).selectedId);
  const { t, locale } = useTexts();
  const template = useTemplate();

  useValue(configuration.entries);
  const tabs = bottomNavigationTabs((key) => configuration.json(key), locale.language);
  const selected = selectedTab(tabs, template);
  const accountId = selectedId ?? noAccount;

  return (
    <div className={styles.frame}>
      <div className={styles.page}>
        <HeaderEnd value={bell}>
          <Outlet />
        </HeaderEnd>
      </div>
      <ToastPlace />
      {selectedId !== undefined && (
        <nav className={styles.bar}>
          {tabs.map((tab) => (
            <a
              key={tab.name}
              href={tabLocation(tab, accountId)}
              className={classes(styles.tab, tab === selected && styles.selected)}
              aria-current={tab === selected ? 'page' : undefined}
              onClick={(event) => {
                if (event.metaKey || event.ctrlKey || event.shiftKey) return;
                event.preventDefault();
                navigation.openTab(tabLocation(tab, accountId));
              }}
            >
              <Icon name={tab.icon} />
              <span>{t(tab.label)}</span>
            </a>
          ))}
        </nav>
      )}
    </div>
  );
}
