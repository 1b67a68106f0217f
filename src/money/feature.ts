import { AccountsService } from '../accounts/model/accountsService';
import { AmountVisibility } from '../accounts/model/amountVisibility';
import { Endpoints } from '../backend/http/endpoints';
import { HttpClient } from '../backend/http/httpClient';
import { TokenProviderKey } from '../backend/http/tokenProvider';
import { hubConnector } from '../backend/hub/hubSocket';
import { NamedStores } from '../backend/storage/namedStores';
import { exclusively } from '../core/async/exclusively';
import { wakeUps } from '../core/async/wakeUps';
import type { UserFeature } from '../core/feature';
import { Loggers } from '../core/log/loggers';
import { NavigationKey } from '../core/routing/navigation';
import { Texts } from '../l10n/texts';
import { RemoteConfiguration } from '../platform/configuration/remoteConfiguration';
import { PushMessages } from '../platform/pushMessages';
import { AuthService } from '../session/model/authService';
import { UserService } from '../session/model/userService';
import { KYCService } from '../verification/model/kycService';
import { DepositJournal } from './deposits/depositJournal';
import { DepositStatusLink } from './deposits/depositStatusLink';
import { LivenessChecks } from './deposits/livenessChecks';
import { OpenDeposits } from './deposits/openDeposits';
import { PaymentSystems } from './deposits/paymentSystems';
import { showDepositOutcome } from './deposits/showDepositOutcome';
import { MoneySender } from './model/moneySender';
import { PaymentJournal } from './model/paymentJournal';
import { Payments } from './model/payments';
import { TransactionsService } from './model/transactionsService';
import { TransactionsStore } from './model/transactionsStore';
import { showPaymentOutcome } from './pieces/showPaymentOutcome';
import { WithdrawalDestinations } from './withdrawals/withdrawalDestinations';

export const money: UserFeature = {
  name: 'Money',
  register(container) {
    const loggers = container.get(Loggers);
    const log = loggers.get('serviceTransactions');

    container.singleton(
      TransactionsService,
      () =>
        new TransactionsService({
          client: container.get(HttpClient),
          store: new TransactionsStore(container.get(NamedStores).open('TransactionsPersistent'), log),
          accounts: container.get(AccountsService),
          wakeUps,
          log,
        }),
    );
    container.singleton(
      WithdrawalDestinations,
      () =>
        new WithdrawalDestinations({
          client: container.get(HttpClient),
          users: container.get(UserService),
          log: container.get(Loggers).get('flowWithdraw'),
        }),
    );
    container.singleton(
      Payments,
      () =>
        new Payments({
          journal: new PaymentJournal({
            store: container.get(NamedStores).open('Journals'),
            userId: container.get(AuthService).userId,
            log,
          }),
          sender: new MoneySender(container.get(HttpClient), container.get(RemoteConfiguration)),
          latest: ({ accountNumbers: [number = ''] }) => container.get(TransactionsService).latest(number),
          exclusively: (work, timeout) => exclusively('qrv-payments', work, timeout),
          onMoved: ({ accountNumbers }) => {
            container.get(TransactionsService).moved(...accountNumbers);
            const users = container.get(UserService);
            if (users.wallet.value)
              users.refreshWallet().catch((error: unknown) => log.exception('The e-wallet stays old', error, 'Payments'));
          },
          showOutcome: (payment, isInstead) => {
            // At the end of a session its pages disappear before its services do.
            if (container.get(AuthService).status.value !== 'authorized') return false;
            showPaymentOutcome({ texts: container.get(Texts).inUse.value, navigation: container.get(NavigationKey) }, payment, isInstead);
            return true;
          },
          wakeUps,
          log,
        }),
    );
    container.singleton(
      OpenDeposits,
      () =>
        new OpenDeposits({
          journal: new DepositJournal({
            store: container.get(NamedStores).open('Journals'),
            userId: container.get(AuthService).userId,
            log,
          }),
          transactions: container.get(TransactionsService),
          showOutcome: (deposit, accountId) => {
            const services = {
              texts: container.get(Texts).inUse.value,
              accounts: container.get(AccountsService),
              visibility: container.get(AmountVisibility),
              navigation: container.get(NavigationKey),
            };
            showDepositOutcome(services, deposit, accountId);
          },
          log,
        }),
    );
    container.singleton(
      PaymentSystems,
      () =>
        new PaymentSystems({
          client: container.get(HttpClient),
          users: container.get(UserService),
          language: () => container.get(Texts).locale.value.language,
        }),
    );
    container.singleton(LivenessChecks, () => {
      const [endpoints, tokens] = [container.get(Endpoints), container.get(TokenProviderKey)];
      const connect = hubConnector({ endpoints, hub: ['payments', undefined, 'deposit-stream'], tokens });
      const log = loggers.get('serviceSockets');
      return new LivenessChecks({
        kyc: container.get(KYCService),
        openLink: (inspectionId) => new DepositStatusLink({ connect, inspectionId, wakeUps, log }),
      });
    });
  },
  whenStarted(container) {
    void container.get(Payments).resume();
    void container.get(OpenDeposits).report();
    // Later steps of a payment do not change the balance, so its history has to be refreshed here.
    container.get(PushMessages).arrivals.subscribe((message) => {
      if (message?.accountNumber !== undefined) container.get(TransactionsService).moved(message.accountNumber);
    });
  },
};
