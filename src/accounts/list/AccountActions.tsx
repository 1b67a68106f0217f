import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { Icon, type IconName } from '../../design/icons/Icon';
import type { MessageKey } from '../../l10n/texts';
import { useTexts } from '../../l10n/useTexts';
import type { TradingAccount } from '../model/account';
import { allows } from '../model/accountsFor';
import styles from './AccountActions.module.css';

interface Action {
  readonly label: MessageKey & `action_${string}`;
  readonly icon: IconName;
  readonly isShown: (account: TradingAccount) => boolean;
  readonly location: (params: { readonly accountId: string }) => string;
}

const actions: readonly Action[] = [
  {
    label: 'action_trading',
    icon: 'markets',
    isShown: ({ isArchived, readOnly }) => !isArchived && !readOnly,
    location: routes.markets.location,
  },
  { label: 'action_deposit', icon: 'deposit', isShown: (account) => allows(account, 'createDeposit'), location: routes.deposits.location },
  {
    label: 'action_withdraw',
    icon: 'withdraw',
    isShown: (account) => allows(account, 'createWithdrawal'),
    location: routes.withdraws.location,
  },
  {
    label: 'action_transfer',
    icon: 'transfer',
    isShown: (account) => allows(account, 'createInternalTransfer'),
    location: routes.transfers.location,
  },
];

interface Props {
  readonly account: TradingAccount | undefined;
  /** Trading on an account also selects it. */
  readonly onSelect: (id: string) => void;
}

/** Buttons for the actions that the account allows. Without any, the row keeps its height, so that the page below does not move. */
export function AccountActions({ account, onSelect }: Props) {
  const navigation = useService(NavigationKey);
  const { t } = useTexts();
  const allowed = account ? actions.filter(({ isShown }) => isShown(account)) : [];
  if (!account || allowed.length === 0) {
    return (
      <div className={styles.actions}>
        <span className={styles.action}>
          <span className={styles.gap} />
          {'\u00a0'}
        </span>
      </div>
    );
  }
  /** Trading is a tab of its own; the money pages open on top and return here. */
  const open = (location: string, isTrading: boolean): void => {
    if (isTrading) {
      onSelect(account.id);
      navigation.openTab(location);
    } else void navigation.push(location);
  };
  return (
    <div className={styles.actions}>
      {allowed.map(({ label, icon, location }) => (
        <button
          key={label}
          type="button"
          className={styles.action}
          onClick={() => open(location({ accountId: account.id }), label === 'action_trading')}
        >
          <span className={styles.picture}>
            <Icon name={icon} />
          </span>
          {t(label)}
        </button>
      ))}
    </div>
  );
}
