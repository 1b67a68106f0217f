import { zero } from '../../core/decimal';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { IconButton } from '../../design/controls/IconButton';
import { useTexts } from '../../l10n/useTexts';
import { UserService } from '../../session/model/userService';
import { AccountsService } from '../model/accountsService';
import type { AccountTotal } from '../model/accountTotals';
import { AmountVisibility } from '../model/amountVisibility';
import styles from './AccountsPageHeader.module.css';
import { Amount } from './Amount';
import { EWallet } from './EWallet';

interface Props {
  readonly onRefresh: () => void;
  readonly isRefreshing: boolean;
  readonly onTransfer: () => void;
}

const noMoney: AccountTotal = { currency: 'USD', balance: zero, equity: zero };

/** Totals of all live accounts, and the button that hides amounts everywhere. */
export function AccountsPageHeader({ onRefresh, isRefreshing, onTransfer }: Props) {
  const { t } = useTexts();
  const amounts = useService(AmountVisibility);
  const totals = useValue(useService(AccountsService).totals);
  const isShown = useValue(amounts.isShown$);
  const wallet = useValue(useService(UserService).wallet);
  /** One line per currency. */
  const amountsOf = (figure: 'balance' | 'equity') =>
    (totals?.length ? totals : [noMoney]).map((total) => (
      <span key={total.currency}>
        <Amount of={total} value={total[figure]} />
      </span>
    ));
  return (
    <section className={styles.header}>
      <div className={styles.caption}>
        {t('appbar_account_balance')}
        <IconButton
          icon={isShown ? 'eye' : 'eyeOff'}
          size={20}
          tone="quiet"
          label={t('label_show_amounts')}
          isPressed={isShown}
          onPress={amounts.toggle}
        />
      </div>
      <div className={styles.total}>
        {totals ? (
          <strong data-many={totals.length > 1 || undefined}>{amountsOf('balance')}</strong>
        ) : (
          <p className={styles.incomplete}>{t('accounts_total_incomplete')}</p>
        )}
        <IconButton icon="refresh" label={t('label_refresh')} isBusy={isRefreshing} onPress={onRefresh} />
      </div>
      <div className={styles.parts}>
        {totals && (
          <div>
            <span className={styles.label}>{t('appbar_account_equity')}</span>
            <strong className={styles.equity}>{amountsOf('equity')}</strong>
          </div>
        )}
        {wallet && <EWallet wallet={wallet} onTransfer={onTransfer} />}
      </div>
    </section>
  );
}
