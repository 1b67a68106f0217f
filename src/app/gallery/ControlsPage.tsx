import { AccountMark } from '../../accounts/list/AccountMark';
import { accountTypes, readAccount } from '../../accounts/model/account';
import { Card } from '../../design/cards/Card';
import { ListRow } from '../../design/cards/ListRow';
import { GalleryPage } from '../../design/gallery/GalleryPage';
import { Specimens } from '../../design/gallery/Specimens';
import { SymbolIcon } from '../../trading/pieces/SymbolIcon';

const accounts = [...accountTypes, 'ecn' as const].map((type, index) =>
  readAccount({
    id: index,
    tradingAccountNumber: 500_001 + index,
    currency: 'USD',
    group: '',
    tradingAccountType: accountTypes.indexOf(type),
    serverId: 1,
    // The last one is a demo account.
    serverType: index < accountTypes.length ? 1 : 0,
    enabled: true,
  }),
);

/** The shared controls, and icons of accounts and instruments. */
export function ControlsPage() {
  return (
    <GalleryPage>
      <Specimens title="Accounts and instruments">
        <Card hasNoPadding>
          {accounts.map((account) => (
            <ListRow
              key={account.id}
              start={<AccountMark account={account} />}
              title={account.number}
              subtitle={account.isDemo ? 'demo' : account.type}
            />
          ))}
        </Card>
        <Card hasNoPadding>
          {['EURUSD', 'USDJPY', 'XAUUSD', 'BTCUSD'].map((name) => (
            <ListRow key={name} start={<SymbolIcon name={name} symbol={undefined} />} title={name} />
          ))}
        </Card>
      </Specimens>
    </GalleryPage>
  );
}
