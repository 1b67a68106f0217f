import { useCallback, useEffect, useState } from 'react';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { ErrorView } from '../../design/feedback/ErrorView';
import { useTexts } from '../../l10n/useTexts';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { UserService } from '../../session/model/userService';
import { AmountSkeleton } from '../amounts/AmountSkeleton';
import { Transfer } from './Transfer';

/** A transfer from the e-wallet, which may still be loading. */
export function WalletTransferPage({ params }: PageProps<typeof routes.newTransfer>) {
  const users = useService(UserService);
  const { t } = useTexts();
  const wallet = useValue(users.wallet);
  const [asked, setAsked] = useState<{ readonly failure?: unknown }>();
  const ask = useCallback((): void => {
    setAsked(undefined);
    users.refreshWallet().then(
      () => setAsked({}),
      (failure: unknown) => setAsked({ failure }),
    );
  }, [users]);
  useEffect(() => {
    if (!users.wallet.value) ask();
  }, [users, ask]);

  if (wallet || (asked && !asked.failure)) return <Transfer from={wallet} isToOthers={params.transferToAccountType === 'others'} />;
  return (
    <SupportScreen title={t('e_wallet_transfer_page_title')} screenName="transfer">
      {asked ? <ErrorView failure={asked.failure} onRetry={ask} /> : <AmountSkeleton />}
    </SupportScreen>
  );
}
