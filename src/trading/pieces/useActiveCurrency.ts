import { currencySign } from '../../accounts/model/account';
import { AccountsService } from '../../accounts/model/accountsService';
import { useService } from '../../core/services';
import { useLatest } from '../../core/state/useHolder';

/** Sign of the active account's currency. Renders only when it changes, not with the balance. */
export function useActiveCurrency(): string {
  const { active } = useService(AccountsService);
  return useLatest(active, () => (active.value ? currencySign(active.value) : ''));
}
