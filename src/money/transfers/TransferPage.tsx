import { accountInAddress } from '../../accounts/model/accountInAddress';
import { AccountsService } from '../../accounts/model/accountsService';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Transfer } from './Transfer';

/** A transfer from an account. */
export function TransferPage({ params }: PageProps<typeof routes.newTransferFrom>) {
  const all = useValue(useService(AccountsService).accounts);
  return <Transfer from={accountInAddress(all, params.accountId)} isToOthers={params.transferToAccountType === 'others'} />;
}
