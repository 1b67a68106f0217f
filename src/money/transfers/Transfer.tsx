import { accountStatus } from '../../accounts/model/account';
import { accountsFor } from '../../accounts/model/accountsFor';
import { AccountsService } from '../../accounts/model/accountsService';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Card } from '../../design/cards/Card';
import { EmptyView } from '../../design/feedback/EmptyView';
import { useTexts } from '../../l10n/useTexts';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { UserService } from '../../session/model/userService';
import { KYCService } from '../../verification/model/kycService';
import { transferNotice } from '../../verification/model/moneyRules';
import { MoneyNoticeCard } from '../../verification/pieces/MoneyNoticeCard';
import { isAccount, type MoneySource } from '../model/paymentLimits';
import formStyles from '../pieces/moneyForm.module.css';
import { TransferForm } from './TransferForm';
import { TransferSource } from './TransferSource';

interface Props {
  readonly from: MoneySource | undefined;
  /** Transfers to other users are not supported. */
  readonly isToOthers: boolean;
}

/** A transfer between the user's own accounts, or the reason why it is not possible. */
export function Transfer({ from, isToOthers }: Props) {
  const accounts = useService(AccountsService);
  const all = useValue(accounts.accounts);
  const { isWhole } = accounts;
  const user = useValue(useService(UserService).user);
  const kyc = useService(KYCService);
  const navigation = useService(NavigationKey);
  const { t } = useTexts();
  const to = accountsFor('transfer', all).filter(({ id }) => id !== from?.id);
  const first = to.find((account) => accountStatus(account) === 'enabled') ?? to[0];
  const mayLeave = from && !isToOthers && (!isAccount(from) || accountsFor('transfer', [from]).length > 0);
  const notice = mayLeave ? transferNotice(user) : ({ text: 'transfer_not_allowed_warning_message' } as const);
  const title = t(from && !isAccount(from) ? 'e_wallet_transfer_page_title' : 'transfer_page_title');
  if (from && first && !notice) return <TransferForm title={title} from={from} first={first} offered={to} />;

  return (
    <SupportScreen title={title} screenName="transfer">
      <div className={formStyles.content}>
        {from && (
          <Card hasNoPadding>
            <TransferSource from={from} />
          </Card>
        )}
        {notice && <MoneyNoticeCard notice={notice} onStep={kyc.takeStep} />}
      </div>
      {!notice && (
        <EmptyView
          icon="accounts"
          text={t(isWhole ? 'transfer_no_available_accounts_to_transfer' : 'accounts_list_incomplete')}
          action={
            isWhole
              ? {
                  label: t('profile_add_new_live_account_button'),
                  icon: 'plus',
                  onPress: () => navigation.push(routes.newAccount.location({ serverType: 'live' })),
                }
              : undefined
          }
        />
      )}
    </SupportScreen>
  );
}
