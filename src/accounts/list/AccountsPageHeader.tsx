import { useValue } from '../../core/state/useHolder';
import { IconButton } from '../../design/controls/IconButton';
import { formatMoney } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { UserService } from '../../session/model/userService';
import type { AccountsService } from '../model/accountsService';
import { type AmountVisibility, maskAmounts } from '../model/amountVisibility';
import styles from './AccountsPageHeader.module.css';
import { EWallet } from './EWallet';

interface Props {
  readonly accounts: Pick<AccountsService, 'totals'>;
  readonly amounts: AmountVisibility;
  readonly users: Pick<UserService, 'wallet'>;
  readonly onRefresh: () => void;
  readonly isRefreshing: boolean;
  readonly onTransfer: () => void;
}

/** Totals of all live accounts, and the button that hides amounts everywhere. */
export function AccountsPageHeader({ accounts, amounts, users, onRefresh, isRefreshing, onTransfer }: Props) {
  const { t } = useTexts();
  const { balance, equity } = useValue(accounts.totals);
  const isShown = useValue(amounts.isShown);
  const wallet = useValue(users.wallet);
  return (
    <section className={styles.header}>
      <div className={styles.caption}>
        {t('appbar_account_balance')}
        <IconButton
          icon={isShown ? 'eye' : 'eyeOff'}
          size={20}
          tone="quiet"
          label={t('appbar_account_balance')}
          isPressed={isShown}
          onPress={amounts.toggle}
        />
      </div>
      <div className={styles.total}>
        <strong>{maskAmounts(formatMoney(balance, { symbol: '$' }), isShown)}</strong>
        <IconButton icon="refresh" label={t('button_retry')} isBusy={isRefreshing} onPress={onRefresh} />
      </div>
      <div className={styles.parts}>
        <div>
          <span className={styles.label}>{t('appbar_account_equity')}</span>
          <strong className={styles.equity}>{maskAmounts(formatMoney(equity, { symbol: '$' }), isShown)}</strong>
        </div>
        {wallet && <EWallet wallet={wallet} isShown={isShown} onTransfer={onTransfer} />}
      </div>
    </section>
  );
}
