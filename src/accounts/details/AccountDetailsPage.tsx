import { HttpClient } from '../../backend/http/client';
import { Loggers } from '../../core/loggers';
import { NavigationKey } from '../../core/navigation';
import type { PageProps } from '../../core/route';
import { routes } from '../../core/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/useHolder';
import { Button } from '../../design/controls/Button';
import { Card } from '../../design/controls/Card';
import { IconButton } from '../../design/controls/IconButton';
import { ListRow } from '../../design/controls/ListRow';
import { EmptyView } from '../../design/feedback/EmptyView';
import { StateView } from '../../design/feedback/StateView';
import { toasts } from '../../design/feedback/toasts';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { AccountsService } from '../model/accountsService';
import { useAddressedAccount } from '../model/useAddressedAccount';
import styles from './AccountDetailsPage.module.css';
import { AccountDetailsHolder } from './accountDetailsHolder';

const steps = [
  ['download_trading_app', 'download_the_app_from_store'],
  ['log_into_trading_account', 'log_into_trading_account_description'],
  ['find_server_log_in', 'find_server_log_in_description'],
] as const;

/** How to reach the selected account from the trading server's own app. */
export function AccountDetailsPage({ params: { accountId } }: PageProps<typeof routes.accountDetails>) {
  const accounts = useService(AccountsService);
  const client = useService(HttpClient);
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowTrading');
  const store = useService(AppConfiguration).service('mt4Store');
  const { t } = useTexts();
  useAddressedAccount(accounts, accountId);
  const holder = useHolder(
    () =>
      new AccountDetailsHolder({
        accounts,
        client,
        openPage: (initialUrl) => void navigation.push(routes.browser.location({ initialUrl })),
        openApp: (address) => window.open(address, '_self'),
        openStore: () => window.open(store, '_blank', 'noopener'),
        isHidden: () => document.hidden,
        log,
      }),
  );
  const state = useHolderState(holder);

  const copy = async (value: string, note: string): Promise<void> => {
    try {
      await navigator.clipboard.writeText(value);
      toasts.show({ text: note, tone: 'success' });
    } catch (error) {
      log.exception('Nothing was copied', error, 'AccountDetailsPage');
      toasts.show({ text: t('unknown_error'), tone: 'error' });
    }
  };

  return (
    <Screen
      title={t('trading_account_details')}
      onBack={navigation.pop}
      footer={
        state.data && <Button onPress={() => holder.add({ type: 'LaunchTradingAppEvent' })}>{t('launch_trading_app_button_title')}</Button>
      }
    >
      <StateView state={state} empty={<EmptyView icon="accounts" />}>
        {({ login, server }) => (
          <div className={styles.content}>
            <Card hasNoPadding>
              <ListRow
                title={t('login_title')}
                subtitle={login}
                end={
                  <IconButton
                    icon="copy"
                    label={t('login_title')}
                    onPress={() => copy(login, t('trading_hint_login_copied_to_clipboard'))}
                  />
                }
              />
              <ListRow
                title={t('server_title')}
                subtitle={server}
                end={
                  <IconButton icon="copy" label={t('server_title')} onPress={() => copy(server, t('trading_server_copied_to_clipboard'))} />
                }
              />
              <ListRow
                title={t('login_password_field')}
                subtitle={t('change_trading_password')}
                hasArrow
                onPress={() => holder.add({ type: 'ChangeTradingPasswordEvent' })}
              />
            </Card>
            <Card title={t('how_to_trade')}>
              <ol className={styles.steps}>
                {steps.map(([title, text], index) => (
                  <li key={title}>
                    <span className={styles.number}>{index + 1}</span>
                    <div>
                      <strong>{t(title)}</strong>
                      <p>{t(text)}</p>
                    </div>
                  </li>
                ))}
              </ol>
            </Card>
          </div>
        )}
      </StateView>
    </Screen>
  );
}
