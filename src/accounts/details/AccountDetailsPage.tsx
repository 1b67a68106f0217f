import { useContext, useState } from 'react';
import { Connectivity } from '../../backend/http/connectivity';
import { HttpClient } from '../../backend/http/httpClient';
import { isVisible$ } from '../../core/async/wakeUps';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/state/useHolder';
import { Card } from '../../design/cards/Card';
import { ListRow } from '../../design/cards/ListRow';
import { Button } from '../../design/controls/Button';
import { copyText } from '../../design/feedback/copyText';
import { StateView } from '../../design/feedback/StateView';
import { Icon } from '../../design/icons/Icon';
import { WebPageLayer } from '../../design/web/WebPageLayer';
import { useTexts } from '../../l10n/useTexts';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { openWebPage } from '../../platform/webPages';
import { AccountUnavailable } from '../addressed/AccountUnavailable';
import { HeaderEnd } from '../list/headerEnd';
import type { TradingAccount } from '../model/account';
import { AccountsService } from '../model/accountsService';
import { accountTypeName } from '../model/accountText';
import { useAddressedAccount } from '../model/useAddressedAccount';
import styles from './AccountDetailsPage.module.css';
import { AccountDetailsHolder } from './accountDetailsHolder';
import { CopyRow } from './CopyRow';

const steps = [
  ['download_trading_app', 'download_the_app_from_store'],
  ['log_into_trading_account', 'log_into_trading_account_description'],
  ['find_server_log_in', 'find_server_log_in_description'],
] as const;

/** How to use an account in the trading server's own app. */
export function AccountDetailsPage({ params: { accountId } }: PageProps<typeof routes.accountDetails>) {
  const navigation = useService(NavigationKey);
  const { t } = useTexts();
  const account = useAddressedAccount(useService(AccountsService), accountId, (id) =>
    navigation.replace(routes.accountDetails.location({ accountId: id })),
  );
  if (account && !account.isArchived) return <AccountDetails key={account.id} account={account} />;
  return (
    <SupportScreen title={t('trading_account_details')} screenName="accountDetails">
      <AccountUnavailable account={account} />
    </SupportScreen>
  );
}

function AccountDetails({ account }: { readonly account: TradingAccount }) {
  const client = useService(HttpClient);
  const connectivity = useService(Connectivity);
  const log = useService(Loggers).get('flowTrading');
  const store = useService(AppConfiguration).service('mt4Store');
  const { t } = useTexts();
  /**
   * Address of the page that changes the trading password. Kept out of the address bar and the history, because it contains
   * a ticket.
   */
  const [passwordPage, setPasswordPage] = useState<string>();
  const holder = useHolder(
    () =>
      new AccountDetailsHolder({
        account,
        client,
        openPage: setPasswordPage,
        openApp: (address) => window.open(address, '_self'),
        openStore: () => openWebPage(store),
        isVisible$,
        log,
      }),
  );
  const state = useHolderState(holder);
  const { add } = holder;

  return (
    <SupportScreen
      title={t('trading_account_details')}
      subtitle={accountTypeName(account, t)}
      actions={useContext(HeaderEnd)}
      screenName="accountDetails"
      footer={
        store &&
        state.data && (
          <Button isBusy={state.data.isLaunching} onPress={() => add({ type: 'LaunchTradingAppEvent' })}>
            {t('launch_trading_app_button_title')}
          </Button>
        )
      }
    >
      <StateView state={state}>
        {({ account: { number, serverName } }) => (
          <div className={styles.content}>
            <Card hasNoPadding>
              <CopyRow
                label={t('login_title')}
                value={number}
                isMain
                onCopy={() => copyText(number, t('trading_hint_login_copied_to_clipboard'))}
              />
              {serverName.defaultValue && (
                <CopyRow
                  label={t('server_title')}
                  value={serverName.defaultValue}
                  onCopy={() => copyText(serverName.defaultValue, t('trading_server_copied_to_clipboard'))}
                />
              )}
              <ListRow
                start={<Icon name="lock" />}
                title={t('change_trading_password')}
                hasArrow
                onPress={() => add({ type: 'ChangeTradingPasswordEvent' })}
              />
            </Card>
            {store && (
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
            )}
          </div>
        )}
      </StateView>
      <WebPageLayer
        page={
          passwordPage === undefined
            ? undefined
            : { url: passwordPage, onEnd: () => setPasswordPage(undefined), canReach: () => connectivity.check() }
        }
      />
    </SupportScreen>
  );
}
