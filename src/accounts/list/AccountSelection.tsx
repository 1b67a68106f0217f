import { useState } from 'react';
import { afterFrame } from '../../core/async/afterFrame';
import { useValue } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { Chip } from '../../design/controls/Chip';
import { Icon } from '../../design/icons/Icon';
import { Sheet } from '../../design/layers/Sheet';
import { MaskedText } from '../../design/text/MaskedText';
import { useTexts } from '../../l10n/useTexts';
import { accountAmounts, type TradingAccount } from '../model/account';
import type { AccountsService } from '../model/accountsService';
import { accountMoney, accountStatusText } from '../model/accountText';
import { type AmountVisibility, maskAmounts } from '../model/amountVisibility';
import { AccountName } from './AccountName';
import styles from './AccountSelection.module.css';

interface Props {
  readonly isOpen: boolean;
  readonly onClose: () => void;
  readonly accounts: AccountsService;
  readonly amounts: AmountVisibility;
  /** Only these accounts, if the page does not accept all of them. */
  readonly offered?: readonly TradingAccount[] | undefined;
  /** The marked account, if it is not the active one. */
  readonly markedId?: string | undefined;
  /** Replaces the default action, which selects the account for the whole app. */
  readonly onChoose?: ((id: string) => void) | undefined;
}

/** A list of accounts. Disabled and archived ones are visible but cannot be chosen. */
export function AccountSelection({ isOpen, onClose, accounts, amounts, offered, markedId, onChoose = accounts.select }: Props) {
  const { t } = useTexts();
  const all = useValue(accounts.accounts);
  const active = useValue(accounts.active);
  const [chosenId, setChosenId] = useState<string>();
  const selectedId = chosenId ?? markedId ?? active?.id;

  const close = (): void => {
    setChosenId(undefined);
    onClose();
  };
  const confirm = (): void => {
    close();
    if (chosenId !== undefined) afterFrame(() => onChoose(chosenId));
  };

  return (
    <Sheet
      isOpen={isOpen}
      onClose={close}
      title={t('select_account_trading_popup_title')}
      footer={<Button onPress={confirm}>{t('button_title_confirm')}</Button>}
    >
      <div role="radiogroup" aria-label={t('select_account_trading_popup_title')} className={styles.list}>
        {(offered ?? all).map((account) => (
          <AccountOption
            key={account.id}
            account={account}
            accounts={accounts}
            amounts={amounts}
            isSelected={account.id === selectedId}
            onSelect={() => setChosenId(account.id)}
          />
        ))}
      </div>
    </Sheet>
  );
}

interface OptionProps extends Pick<Props, 'accounts' | 'amounts'> {
  readonly account: TradingAccount;
  readonly isSelected: boolean;
  readonly onSelect: () => void;
}

function AccountOption({ account, accounts, amounts, isSelected, onSelect }: OptionProps) {
  const { t } = useTexts();
  const isShown = useValue(amounts.isShown);
  const { balance } = accountAmounts(account, useValue(accounts.figures(account.id)));
  const status = accountStatusText(account, t);
  return (
    // biome-ignore lint/a11y/useSemanticElements: a native radio cannot hold the row's layout
    <button
      type="button"
      role="radio"
      aria-checked={isSelected}
      disabled={!account.enabled || account.isArchived}
      className={styles.option}
      onClick={onSelect}
    >
      <AccountName
        account={account}
        end={status ? <Chip>{status}</Chip> : <MaskedText>{maskAmounts(accountMoney(account, balance), isShown)}</MaskedText>}
      />
      <span className={styles.check}>{isSelected && <Icon name="check" size={20} />}</span>
    </button>
  );
}
