import type { TradingAccount } from '../../accounts/model/account';
import { accountObstacle } from '../../accounts/model/accountText';
import { Notice } from '../../design/feedback/Notice';
import { useTexts } from '../../l10n/useTexts';

/** Why an account cannot be used. */
export function AccountObstacle({ account }: { readonly account: TradingAccount }) {
  const obstacle = accountObstacle(account, useTexts().t);
  return obstacle && <Notice>{obstacle}</Notice>;
}
