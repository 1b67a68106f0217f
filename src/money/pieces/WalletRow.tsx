import { accountMoney } from '../../accounts/model/accountText';
import { type AmountVisibility, maskAmounts } from '../../accounts/model/amountVisibility';
import { useValue } from '../../core/state/useHolder';
import { Icon } from '../../design/icons/Icon';
import { MaskedText } from '../../design/text/MaskedText';
import { useTexts } from '../../l10n/useTexts';
import type { Wallet } from '../../session/model/wallet';
import styles from './AccountRow.module.css';

/** The e-wallet in place of an account. */
export function WalletRow({ wallet, amounts }: { readonly wallet: Wallet; readonly amounts: Pick<AmountVisibility, 'isShown'> }) {
  const { t } = useTexts();
  const isShown = useValue(amounts.isShown);
  return (
    <div className={styles.row}>
      <span className={styles.wallet}>
        <Icon name="wallet" size={20} />
      </span>
      <strong className={styles.name}>{t('e_wallet_card_caption')}</strong>
      <strong className={styles.money}>
        <MaskedText>{maskAmounts(accountMoney(wallet, wallet.balance), isShown)}</MaskedText>
      </strong>
    </div>
  );
}
