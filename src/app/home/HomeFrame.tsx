import { Outlet } from '@tanstack/react-router';
import { HeaderEnd } from '../../accounts/list/headerEnd';
import { AccountsService } from '../../accounts/model/accountsService';
import { NavigationKey } from '../../core/routing/navigation';
import { noAccount, routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { classes } from '../../design/classes';
import { Icon } from '../../design/icons/Icon';
import { ToastPlace } from '../../design/toastPlace/ToastPlace';
import { useTexts } from '../../l10n/useTexts';
import { NotificationsBell } from '../../notifications/list/NotificationsBell';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { useTemplate } from '../navigation/useTemplate';
import styles from './HomeFrame.module.css';
import { type BottomNavBarTab, bottomNavigationTabs, selectedTab } from './tabs';

const bell = <NotificationsBell />;

/** Frame of the signed-in area: a page with the tabs below. */
export function HomeFrame() {
  const navigation = useService(NavigationKey);
  const configuration = useService(RemoteConfiguration);
  const selectedId = useValue(useService(AccountsService).selectedId);
  const { t, locale } = useTexts();
  const template = useTemplate();

  const tabs = bottomNavigationTabs((key) => configuration.json(key), locale.language);
  const selected = selectedTab(tabs, template);
  const accountId = selectedId ?? noAccount;

  const locationOf = (tab: BottomNavBarTab): string => {
    if (tab.name === 'trading') return routes.markets.location({ accountId });
    return tab.name === 'portfolio' ? routes.portfolio.location({ accountId }) : tab.path;
  };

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
              href={locationOf(tab)}
              className={classes(styles.tab, tab === selected && styles.selected)}
              aria-current={tab === selected ? 'page' : undefined}
              onClick={(event) => {
                if (event.metaKey || event.ctrlKey || event.shiftKey) return;
                event.preventDefault();
                navigation.reset(locationOf(tab));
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
