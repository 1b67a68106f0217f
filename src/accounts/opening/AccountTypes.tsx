import { useState } from 'react';
import { Loggers } from '../../core/log/loggers';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/state/useHolder';
import { EmptyView } from '../../design/feedback/EmptyView';
import { StateView } from '../../design/feedback/StateView';
import { toasts } from '../../design/feedback/toasts';
import { CardPager } from '../../design/paging/CardPager';
import { useTexts } from '../../l10n/useTexts';
import { UserService } from '../../session/model/userService';
import type { TradingAccount } from '../model/account';
import { AccountsService } from '../model/accountsService';
import { accountLabel } from '../model/accountText';
import type { AccountServerType } from '../model/accountTypeOptions';
import { TradingAccountCreationService } from '../model/tradingAccountCreationService';
import { AccountTypeCard } from './AccountTypeCard';
import { AccountTypeSkeleton } from './AccountTypeSkeleton';
import styles from './AccountTypes.module.css';
import { NewAccountHolder } from './newAccountHolder';

interface Props {
  readonly serverType: AccountServerType;
  /** The new account is in the list and selected. */
  readonly onCreated: (account: TradingAccount) => void;
}

/** Swipeable account types. Fills the available height. */
export function AccountTypes({ serverType, onCreated }: Props) {
  const creation = useService(TradingAccountCreationService);
  const accounts = useService(AccountsService);
  const users = useService(UserService);
  const log = useService(Loggers).get('serviceAccounts');
  const { t, message } = useTexts();
  const onCreatedLate = (account: TradingAccount): void =>
    toasts.show({ text: t('account_opened_message', { account: accountLabel(account, t) }), tone: 'success' });
  const holder = useHolder(() => new NewAccountHolder({ serverType, creation, accounts, users, onCreated, onCreatedLate, log }));
  const state = useHolderState(holder);
  const [selected, setSelected] = useState(0);
  const { add } = holder;

  return (
    <div className={styles.place}>
      <StateView state={state} loading={<AccountTypeSkeleton />} onRetry={() => add({ type: 'LoadNewAccountEvent' })}>
        {({ models, unavailableTradingAccountReason, opening }) =>
          models.length === 0 ? (
            <EmptyView
              icon="accounts"
              title={message(unavailableTradingAccountReason) || t('validation_error_trading_account_type_unavailable')}
            />
          ) : (
            <CardPager
              selected={selected}
              onSelect={setSelected}
              pages={models.map((model) => {
                const accountType = model.tradingAccountTypeData.type;
                return {
                  key: accountType,
                  content: (
                    <AccountTypeCard
                      model={model}
                      serverType={serverType}
                      isBusy={opening === accountType}
                      isDisabled={opening !== undefined && opening !== accountType}
                      onBalance={(balance) => add({ type: 'BalanceSelectedAccountEvent', accountType, balance })}
                      onLeverage={(leverage) => add({ type: 'LeverageSelectedAccountEvent', accountType, leverage })}
                      onCreate={() => add({ type: 'CreatePushedAccountEvent', accountType })}
                    />
                  ),
                };
              })}
            />
          )
        }
      </StateView>
    </div>
  );
}
