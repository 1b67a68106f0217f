import { useState } from 'react';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { EmptyView } from '../../design/feedback/EmptyView';
import { toasts } from '../../design/feedback/toasts';
import { useTexts } from '../../l10n/useTexts';
import { AccountLine } from '../list/AccountLine';
import { AccountSelection } from '../list/AccountSelection';
import { accountStatus, type TradingAccount } from '../model/account';
import { AccountsService } from '../model/accountsService';
import styles from './AccountUnavailable.module.css';

interface Props {
  /** Undefined if the broker does not list the account, or sent it in a form that cannot be read. */
  readonly account: TradingAccount | undefined;
  /** Why the page cannot be used with this account, if the account itself works. */
  readonly reason?: string | undefined;
  /** The accounts that the page accepts; all of them by default. */
  readonly offered?: readonly TradingAccount[] | undefined;
  /** Opens a new account, if there is no other one. */
  readonly onAdd?: (() => unknown) | undefined;
}

const causes = {
  missing: 'account_unavailable_text',
  archived: 'account_archived_text',
  disabled: 'terminal_trading_account_disabled',
  readOnly: 'account_status_message_read_only',
} as const;

/** Replaces a page whose account cannot be used: says why, and lets the user choose another account. */
export function AccountUnavailable({ account, reason, offered, onAdd }: Props) {
  const accounts = useService(AccountsService);
  const { t } = useTexts();
  const all = useValue(accounts.accounts);
  const [isOpen, setOpen] = useState(false);
  const choices = (offered ?? all).filter(({ id, enabled, isArchived }) => id !== account?.id && enabled && !isArchived);
  const status = account && accountStatus(account);
  const choose = { label: t('choose_another_account_button'), onPress: () => setOpen(true) };
  const add = onAdd && { label: t('profile_add_new_account_button'), onPress: onAdd };
  const retry = { label: t('error_load_again'), onPress: () => accounts.refresh().catch(toasts.fail) };

  return (
    <div className={styles.view}>
      {account && <AccountLine account={account} />}
      <EmptyView
        icon="accounts"
        title={(status === 'enabled' && reason) || t('account_unavailable_title')}
        text={status === 'enabled' ? undefined : t(causes[status ?? 'missing'])}
        action={choices.length > 0 ? choose : account ? add : retry}
        more={choices.length > 0 && !account ? retry : undefined}
      />
      <AccountSelection isOpen={isOpen} onClose={() => setOpen(false)} offered={choices} markedId="" />
    </div>
  );
}
