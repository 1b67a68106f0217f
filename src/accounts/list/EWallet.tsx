import { useState } from 'react';
import { Button } from '../../design/controls/Button';
import { Icon } from '../../design/icons/Icon';
import { Sheet } from '../../design/layers/Sheet';
import { useTexts } from '../../l10n/useTexts';
import type { Wallet } from '../../session/model/wallet';
import { accountMoney } from '../model/accountText';
import { Amount } from './Amount';
import styles from './EWallet.module.css';

interface Props {
  readonly wallet: Wallet;
  readonly onTransfer: () => void;
}

/** Bonuses and rebates outside the trading accounts. A press explains them and offers a transfer. */
export function EWallet({ wallet, onTransfer }: Props) {
  const { t } = useTexts();
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button type="button" className={styles.chip} aria-haspopup="dialog" onClick={() => setOpen(true)}>
        <span className={styles.label}>
          {t('appbar_account_ewallet')}
          <Icon name="info" size={16} />
        </span>
        <strong>
          <Amount of={wallet} value={wallet.balance} />
        </strong>
      </button>
      <Sheet
        isOpen={isOpen}
        onClose={() => setOpen(false)}
        label={t('e_wallet_bottom_dialog_caption')}
        footer={
          <Button
            onPress={() => {
              setOpen(false);
              onTransfer();
            }}
          >
            {t('e_wallet_bottom_dialog_button_title')}
          </Button>
        }
      >
        <div className={styles.sheet}>
          <p className={styles.line}>
            {t('e_wallet_bottom_dialog_caption')}
            <strong>{accountMoney(wallet, wallet.balance)}</strong>
          </p>
          <p className={styles.tip}>{t('e_wallet_bottom_dialog_tip')}</p>
        </div>
      </Sheet>
    </>
  );
}
