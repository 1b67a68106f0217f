import { accountStatus, type TradingAccount } from '../../accounts/model/account';
import { Notice } from '../../design/feedback/Notice';
import { useTexts } from '../../l10n/useTexts';

/** Why an account cannot be used. */
export function AccountObstacle({ account }: { readonly account: TradingAccount }) {
  const { t } = useTexts();
  const status = accountStatus(account);
  if (status === 'enabled') return null;
  return <Notice>{t(status === 'readOnly' ? 'account_status_message_read_only' : 'terminal_trading_account_disabled')}</Notice>;
}
