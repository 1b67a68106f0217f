import { useState } from 'react';
import { afterFrame } from '../../core/async/afterFrame';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { Chip } from '../../design/controls/Chip';
import { Notice } from '../../design/feedback/Notice';
import { Icon } from '../../design/icons/Icon';
import { Sheet } from '../../design/layers/Sheet';
import { moveFocus } from '../../design/moveFocus';
import { useTexts } from '../../l10n/useTexts';
import type { TradingAccount } from '../model/account';
import { AccountsService } from '../model/accountsService';
import { accountStatusText } from '../model/accountText';
import { AccountBalance } from './AccountBalance';
import { AccountName } from './AccountName';
import styles from './AccountSelection.module.css';

interface Props {
  readonly isOpen: boolean;
  readonly onClose: () => void;
  /** Only these accounts, if the page does not accept all of them. */
  readonly offered?: readonly TradingAccount[] | undefined;
  /** The marked account, if it is not the active one. */
  readonly markedId?: string | undefined;
  /** Replaces the default action, which selects the account for the whole app. */
  readonly onChoose?: ((id: string) => void) | undefined;
}

/** A list of accounts. Disabled and archived ones are visible but cannot be chosen. */
export function AccountSelection({ isOpen, onClose, offered, markedId, onChoose }: Props) {
  const { t } = useTexts();
  const accounts = useService(AccountsService);
  const all = useValue(accounts.accounts);
  const active = useValue(accounts.active);
  const { isWhole } = accounts;
  const [chosenId, setChosenId] = useState<string>();
  const selectedId = chosenId ?? markedId ?? active?.id;

  const close = (): void => {
    setChosenId(undefined);
    onClose();
  };
  const confirm = (): void => {
    close();
    if (chosenId !== undefined) afterFrame(() => (onChoose ?? accounts.select)(chosenId));
  };

  return (
    <Sheet
      isOpen={isOpen}
      onClose={close}
      title={t('select_account_trading_popup_title')}
      footer={<Button onPress={confirm}>{t('button_title_confirm')}</Button>}
    >
      <div
        role="radiogroup"
        aria-label={t('select_account_trading_popup_title')}
        className={styles.list}
        onKeyDown={(event) => moveFocus(event, '[role="radio"]:not(:disabled)')}
      >
        {(offered ?? all).map((account) => (
          <AccountOption
            key={account.id}
            account={account}
            isSelected={account.id === selectedId}
            onSelect={() => setChosenId(account.id)}
          />
        ))}
      </div>
      {!isWhole && (
        <div className={styles.missing}>
          <Notice>{t('accounts_list_incomplete')}</Notice>
        </div>
      )}
    </Sheet>
  );
}

interface OptionProps {
  readonly account: TradingAccount;
  readonly isSelected: boolean;
  readonly onSelect: () => void;
}

function AccountOption({ account, isSelected, onSelect }: OptionProps) {
  const { t } = useTexts();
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
      <AccountName account={account} end={status ? <Chip>{status}</Chip> : <AccountBalance account={account} />} />
      <span className={styles.check}>{isSelected && <Icon name="check" size={20} />}</span>
    </button>
  );
}
