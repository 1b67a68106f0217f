import { Amount } from '../../accounts/list/Amount';
import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import type { Wallet } from '../../session/model/wallet';
import styles from './AccountRow.module.css';

/** The e-wallet in place of an account. */
export function WalletRow({ wallet }: { readonly wallet: Wallet }) {
  const { t } = useTexts();
  return (
    <div className={styles.row}>
      <span className={styles.wallet}>
        <Icon name="wallet" size={20} />
      </span>
      <strong className={styles.name}>{t('e_wallet_card_caption')}</strong>
      <strong className={styles.money}>
        <Amount of={wallet} value={wallet.balance} />
      </strong>
    </div>
  );
}
