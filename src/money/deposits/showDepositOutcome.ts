import { mergeMap, take } from 'rxjs';
import type { AccountsService } from '../../accounts/model/accountsService';
import { amountWithCurrency } from '../../accounts/model/accountText';
import { type AmountVisibility, maskAmounts } from '../../accounts/model/amountVisibility';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { toasts } from '../../design/feedback/toasts';
import { formatDate } from '../../l10n/dates';
import type { TextsInUse } from '../../l10n/texts';
import type { TransactionDetails } from '../model/transaction';
import { transactionProgress } from '../model/transactionProgress';

interface Services {
  readonly texts: TextsInUse;
  readonly accounts: Pick<AccountsService, 'accounts'>;
  readonly visibility: Pick<AmountVisibility, 'isShown$'>;
  readonly navigation: Pick<Navigation, 'push'>;
}

const results = {
  succeed: { text: 'transaction_status_name_paid', tone: 'success' },
  processing: { text: 'transaction_status_name_in_progress', tone: 'plain' },
  failed: { text: 'transaction_status_name_rejected', tone: 'error' },
  cancelled: { text: 'transaction_status_name_cancelled', tone: 'plain' },
} as const;

/**
 * Shows the result of a deposit to users who are not on its form any more, as soon as its account is known: the amount is in the account's
 * unit. Tapping the message opens the deposit.
 */
export function showDepositOutcome(services: Services, { id, status, date, usdAmount }: TransactionDetails, accountId: string): void {
  const { texts, accounts, visibility, navigation } = services;
  const { text, tone } = results[status === 'cancelled' ? status : transactionProgress(status)];
  const about = routes.historyActivities.location({ accountId });
  const found = accounts.accounts.pipe(
    mergeMap((list) => list.filter((account) => account.id === accountId)),
    take(1),
  );
  found.subscribe((account) => {
    toasts.show({
      text: texts.t('deposit_reported', {
        amount: usdAmount ? maskAmounts(amountWithCurrency(account, usdAmount), visibility.isShown$.value) : '',
        time: date ? formatDate(date, 'timeAndDay') : '',
        status: texts.t(text),
      }),
      tone,
      about,
      onPress: () => navigation.push(routes.transactionOverview.location({ accountId, transactionId: id })),
    });
  });
}
