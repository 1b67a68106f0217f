import { useState } from 'react';
import { accountStatus } from '../../accounts/model/account';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Card } from '../../design/cards/Card';
import { ListRow } from '../../design/cards/ListRow';
import { SegmentSwitch } from '../../design/controls/SegmentSwitch';
import { toasts } from '../../design/feedback/toasts';
import { drafts } from '../../design/form/drafts';
import { useTexts } from '../../l10n/useTexts';
import { UserService } from '../../session/model/userService';
import { AccountPage } from '../pieces/AccountPage';
import { IconTile } from '../pieces/IconTile';
import { PageSection } from '../pieces/PageSection';
import { WalletRow } from '../pieces/WalletRow';

type Source = 'account' | 'wallet';

const draftName = 'source';

/** Selects the source of a transfer. */
export function TransfersPage({ params: { accountId } }: PageProps<typeof routes.transfers>) {
  const navigation = useService(NavigationKey);
  const users = useService(UserService);
  const wallet = useValue(users.wallet);
  const { t } = useTexts();
  // Kept for the way back from the form: the same press must not take the money from somewhere else.
  const [source, setSource] = useState<Source>(() => (drafts.read(draftName) === 'wallet' ? 'wallet' : 'account'));
  const open = async (location: string): Promise<void> => {
    const isDone = await navigation.push(location);
    if (isDone) navigation.reset(routes.tradingAccounts.location());
  };
  const chosenWallet = source === 'wallet' ? wallet : undefined;

  return (
    <AccountPage
      title={t('transfer_gateway_title')}
      purpose="transfer"
      accountId={accountId}
      locationOf={(id) => routes.transfers.location({ accountId: id })}
      emptyText={t('transfer_not_allowed_warning_message')}
      historyTitle={t('transfer_gateway_history_title')}
      onRefresh={() => users.refreshWallet().catch(toasts.fail)}
      choice={
        wallet && (
          <SegmentSwitch<Source>
            label={t('transfer_gateway_title')}
            options={[
              { value: 'account', label: t('transfer_gateway_from_account_tab') },
              { value: 'wallet', label: t('transfer_gateway_from_e_wallet_tab') },
            ]}
            value={source}
            onChange={(value) => {
              drafts.write(draftName, value);
              setSource(value);
            }}
          />
        )
      }
      other={chosenWallet && <WalletRow wallet={chosenWallet} />}
    >
      {(account) => {
        const isRestricted = !chosenWallet && accountStatus(account) !== 'enabled';
        const location = chosenWallet ? routes.newTransfer.location() : routes.newTransferFrom.location({ accountId: account.id });
        return (
          <PageSection title={t('transfer_gateway_to_title')}>
            <Card hasNoPadding>
              <ListRow
                title={t('transfer_accounts_my_title')}
                start={<IconTile icon="accounts" />}
                hasArrow
                isDisabled={isRestricted}
                onPress={() => void open(location)}
              />
            </Card>
          </PageSection>
        );
      }}
    </AccountPage>
  );
}
