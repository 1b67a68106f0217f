import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Strip } from '../../design/feedback/Strip';
import { useTexts } from '../../l10n/useTexts';
import { AccountsService } from '../model/accountsService';

/** Explains why the active account cannot trade. */
export function AccountStatusBanner() {
  const { t } = useTexts();
  const account = useValue(useService(AccountsService).active);
  if (!account || (account.enabled && !account.readOnly)) return null;
  if (!account.enabled) return <Strip tone="error">{t('market_trading_account_disabled')}</Strip>;
  return <Strip>{t('account_status_message_read_only')}</Strip>;
}
