import { useDeferredValue, useState } from 'react';
import { AccountActions } from '../../accounts/list/AccountActions';
import { AccountsCarousel } from '../../accounts/list/AccountsCarousel';
import { AccountsPageHeader } from '../../accounts/list/AccountsPageHeader';
import { NewAccountCard } from '../../accounts/list/NewAccountCard';
import { AccountsService } from '../../accounts/model/accountsService';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { entryKey } from '../../core/routing/routerInternals';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { PageMemory } from '../../core/state/pageMemory';
import { useValue } from '../../core/state/useHolder';
import { PullToRefresh } from '../../design/feedback/PullToRefresh';
import { toasts } from '../../design/feedback/toasts';
import { BusyOverlay } from '../../design/page/BusyOverlay';
import { busy } from '../../design/page/busy';
import { PageTitle } from '../../design/page/PageTitle';
import { InterestBanner } from '../../interest/banner/InterestBanner';
import { InterestService } from '../../interest/model/interestService';
import { useTexts } from '../../l10n/useTexts';
import { TransactionsService } from '../../money/model/transactionsService';
import { LatestTransactions } from '../../money/pieces/LatestTransactions';
import { ImportantUpdateBanner } from '../../notifications/banner/ImportantUpdateBanner';
import { NotificationsBell } from '../../notifications/list/NotificationsBell';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { UserService } from '../../session/model/userService';
import { KYCService } from '../../verification/model/kycService';
import { RefreshAccountsKey } from '../entrance/loadAccounts';
import styles from './TradingAccountsPage.module.css';
import { UserHeader } from './UserHeader';

/** The user's accounts and money. */
export function TradingAccountsPage({ params }: PageProps<typeof routes.tradingAccounts>) {
  const accounts = useService(AccountsService);
  const refreshAccounts = useService(RefreshAccountsKey);
  const users = useService(UserService);
  const kyc = useService(KYCService);
  const transactions = useService(TransactionsService);
  const interest = useService(InterestService);
  const configuration = useService(RemoteConfiguration);
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowProfile');
  const { t } = useTexts();
  const list = useValue(accounts.accounts);
  const selectedId = useValue(accounts.selectedId);
  const user = useValue(users.user);
  const isWorking = useValue(busy.layers).page > 0;
  // Interest depends on the remote configuration.
  useValue(configuration.entries);
  const [isRefreshing, setRefreshing] = useState(false);
  const isInvited = user !== undefined && interest.isEligible(user);
  // A banner that arrives late, after the record of the user, stands at the end: it moves nothing that is about to be pressed.
  const [isInvitedAtOnce] = useState(isInvited);
  const banner = isInvited && (
    <div className={styles.section}>
      <InterestBanner onOpen={() => open(routes.interest.location())} />
    </div>
  );

  const { highlightAccountId, highlightTradingEventType } = params;
  const highlighted = list.find(({ id, number }) => id === highlightAccountId || number === highlightAccountId);
  const memory = useService(PageMemory);
  // For each time that the page is in the history: a message may have opened it again.
  const [swiped, setSwiped] = useState(memory.accountCards.get(entryKey(history.state)));
  const shownId = swiped ? (swiped.selectedId === selectedId ? swiped.id : selectedId) : (highlighted?.id ?? selectedId);
  const shown = shownId === undefined ? undefined : (accounts.find(shownId) ?? list[0]);
  // The history follows in the background: the user may still be swiping.
  const below = useDeferredValue(shown);

  const refresh = async (): Promise<void> => {
    if (shown) transactions.moved(shown.number);
    try {
      await Promise.all([users.refresh(), users.refreshWallet(), refreshAccounts()]);
    } catch (error) {
      log.exception('User and accounts cannot be refreshed', error, 'TradingAccountsPage');
      toasts.fail(error);
    }
  };
  const refreshAll = async (): Promise<void> => {
    setRefreshing(true);
    await refresh();
    setRefreshing(false);
  };

  const open = (location: string): void => void navigation.push(location);
  const addAccount = (serverType: 'demo' | 'live'): void => open(routes.newAccount.location({ serverType }));
  /** Live accounts require a signed application. */
  const addLiveAccount = async (): Promise<void> => {
    if (user?.isSigned || (await navigation.push<boolean>(routes.realAccount.location({ inReg: true })))) addAccount('live');
  };

  return (
    <main className={styles.page} data-scroll-restoration-id="page">
      <PageTitle isSpoken>{t('apptype_home_navigation_profile')}</PageTitle>
      <PullToRefresh onRefresh={refresh}>
        <UserHeader
          user={user}
          loadAvatar={users.loadAvatar}
          onPress={() => open(routes.profileDetails.location())}
          onVerify={() => kyc.verifyClient().catch(toasts.fail)}
        >
          <NotificationsBell />
        </UserHeader>
        <ImportantUpdateBanner />
        <AccountsPageHeader
          onRefresh={refreshAll}
          isRefreshing={isRefreshing}
          onTransfer={() => open(routes.newTransfer.location({ transferToAccountType: 'my' }))}
        />
        <AccountsCarousel
          list={list}
          selectedId={shown?.id}
          onSelect={(account) => {
            if (account && !account.isArchived) accounts.select(account.id);
            const card = { id: account?.id, selectedId: accounts.selectedId.value };
            memory.accountCards.set(entryKey(history.state), card);
            setSwiped(card);
          }}
          onOpenDetails={({ id }) => open(routes.accountDetails.location({ accountId: id }))}
          marginCallId={highlightTradingEventType === 'MarginCall' ? highlighted?.id : undefined}
        >
          <NewAccountCard onAddDemo={() => addAccount('demo')} onAddLive={addLiveAccount} />
        </AccountsCarousel>
        {/* New buttons for each account: a press that began on those of another one belongs to neither. */}
        <AccountActions key={shown?.id} account={shown} onSelect={accounts.select} />
        {isInvitedAtOnce && banner}
        {below && (
          <div className={styles.section} inert={below.id !== shown?.id}>
            <LatestTransactions account={below} type="all" />
          </div>
        )}
        {!isInvitedAtOnce && banner}
      </PullToRefresh>
      <BusyOverlay isOpen={isWorking} />
    </main>
  );
}
