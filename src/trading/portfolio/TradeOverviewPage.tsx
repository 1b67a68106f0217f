import { useEffect } from 'react';
import { currencySign, currencyWord, type TradingAccount } from '../../accounts/model/account';
import { AccountsService } from '../../accounts/model/accountsService';
import { useAddressedAccount } from '../../accounts/model/useAddressedAccount';
import { NavigationKey } from '../../core/navigation';
import type { PageProps } from '../../core/route';
import { routes } from '../../core/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/useHolder';
import { IconButton } from '../../design/controls/IconButton';
import { Skeleton } from '../../design/controls/Skeleton';
import { ErrorView } from '../../design/feedback/ErrorView';
import { Icon } from '../../design/icons/Icon';
import { Screen } from '../../design/page/Screen';
import { trendOf } from '../../design/trendOf';
import { formatMoney, formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { SupportChatButton } from '../../platform/supportChat/SupportChatButton';
import type { ClosedTrade } from '../model/historyDays';
import { HistoryStore } from '../model/historyStore';
import { signedVolume } from '../model/orderRules';
import { SymbolsService } from '../model/symbolsService';
import { SignedVolumeChip } from '../pieces/SignedVolumeChip';
import { SymbolIcon } from '../pieces/SymbolIcon';
import styles from './TradeOverviewPage.module.css';

/** One closed trade, found by its id: the page also opens from an address alone. */
export function TradeOverviewPage({ params: { accountId: addressedId, orderId } }: PageProps<typeof routes.tradeOverview>) {
  const { t } = useTexts();
  const navigation = useService(NavigationKey);
  const history = useService(HistoryStore);
  const symbols = useService(SymbolsService);
  const accounts = useService(AccountsService);
  const account = useValue(accounts.active);
  const isAddressed = useAddressedAccount(accounts, addressedId);
  const { data, error } = useValue(history.states);
  useValue(symbols.categories);
  // Trading servers count for themselves: another account may have a trade with the same id.
  const trade = isAddressed ? history.find(orderId) : undefined;
  const iconUrl = trade && symbols.find(trade.symbol)?.iconUrl;

  const accountId = account?.id;
  const isMissing = isAddressed && !trade && data !== undefined && data.accountId === accountId;
  useEffect(() => {
    if (isMissing && accountId !== undefined) {
      navigation.go(routes.portfolio.location({ accountId, portfolioPageType: 'history' }));
    }
  }, [isMissing, accountId, navigation]);

  const share = (shared: ClosedTrade, by: TradingAccount): void => {
    void navigation.push(
      routes.shareTrade.location({
        accountId: by.id,
        orderId: shared.id,
        symbolName: shared.symbol,
        currencyChar: currencySign(by),
        profit: shared.profit.toString(),
        volumeWithSign: signedVolume(shared).toString(),
        iconUrl,
        symbolBaseName: shared.symbol,
      }),
      shared,
    );
  };

  return (
    <Screen
      title={t('trade_overview_page_title')}
      onBack={() => navigation.pop()}
      actions={
        <>
          {trade && account && (
            <IconButton icon="share" label={t('share_trade_save_share_caption')} onPress={() => share(trade, account)} />
          )}
          <SupportChatButton screenName="tradeOverview" />
        </>
      }
    >
      {trade && account ? (
        <Overview trade={trade} account={account} iconUrl={iconUrl} />
      ) : error !== undefined && !data ? (
        <ErrorView failure={error} onRetry={history.refresh} />
      ) : (
        <div className={styles.loading} aria-hidden="true">
          <Skeleton width={180} height={44} />
          <Skeleton height={232} radius={20} />
        </div>
      )}
    </Screen>
  );
}

interface OverviewProps {
  readonly trade: ClosedTrade;
  readonly account: TradingAccount;
  readonly iconUrl: string | undefined;
}

function Overview({ trade, account, iconUrl }: OverviewProps) {
  const { t } = useTexts();
  const { id, symbol, price, closePrice, profit, digits = 5 } = trade;
  return (
    <>
      <p className={styles.result} data-sign={trendOf(profit)}>
        <strong>{formatMoney(profit, { showPlus: true })}</strong> {currencyWord(account)}
      </p>
      <section className={styles.card}>
        <div className={styles.row}>
          <SymbolIcon name={symbol} iconUrl={iconUrl} />
          <b>{symbol}</b>
        </div>
        <div className={styles.row}>
          <span className={styles.label}>{t('trade_overview_type_volume_title')}</span>
          <SignedVolumeChip volume={signedVolume(trade)} />
        </div>
        <div className={styles.row}>
          <span className={styles.label}>{t('trade_overview_price_title')}</span>
          <b className={styles.prices}>
            {formatPrice(price, digits)}
            {closePrice && (
              <>
                <Icon name="arrowEnd" size={16} />
                {formatPrice(closePrice, digits)}
              </>
            )}
          </b>
        </div>
        <div className={styles.row}>
          <span className={styles.label}>{t('trade_overview_trade_id_title')}</span>
          <b>{id}</b>
        </div>
      </section>
    </>
  );
}
