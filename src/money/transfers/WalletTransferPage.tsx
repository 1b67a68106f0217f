import { useCallback, useEffect, useState } from 'react';
import { NavigationKey } from '../../core/navigation';
import type { PageProps } from '../../core/route';
import type { routes } from '../../core/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/useHolder';
import { ErrorView } from '../../design/feedback/ErrorView';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';
import { SupportChatButton } from '../../platform/supportChat/SupportChatButton';
import { UserService } from '../../session/model/userService';
import { AmountSkeleton } from '../pieces/AmountSkeleton';
import { Transfer } from './Transfer';

/** Out of the e-wallet, which may still be on its way when this is the first page to open. */
export function WalletTransferPage({ params }: PageProps<typeof routes.newTransfer>) {
  const users = useService(UserService);
  const navigation = useService(NavigationKey);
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
    <Screen title={t('e_wallet_transfer_page_title')} onBack={() => navigation.pop()} actions={<SupportChatButton screenName="transfer" />}>
      {asked ? <ErrorView failure={asked.failure} onRetry={ask} /> : <AmountSkeleton />}
    </Screen>
  );
}
