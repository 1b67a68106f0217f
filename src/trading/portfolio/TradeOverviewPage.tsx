import { AccountLine } from '../../accounts/list/AccountLine';
import { AmountText } from '../../accounts/list/Amount';
import { currencySign, currencyWord, type TradingAccount } from '../../accounts/model/account';
import { currencyDigits } from '../../core/currencyDigits';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { Card } from '../../design/cards/Card';
import { Facts } from '../../design/cards/Facts';
import { IconButton } from '../../design/controls/IconButton';
import { Skeleton } from '../../design/controls/Skeleton';
import { ErrorView } from '../../design/feedback/ErrorView';
import { Icon } from '../../design/icons/Icon';
import { Screen } from '../../design/page/Screen';
import { trendOf } from '../../design/trendOf';
import { directionOf } from '../../l10n/locale';
import { formatMoney, formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { SupportChatButton } from '../../platform/supportChat/SupportChatButton';
import type { ClosedTrade } from '../model/historyDays';
import { signedVolume } from '../model/orderRules';
import type { TradingSymbol } from '../model/symbols/symbol';
import { ConnectionBanner } from '../pieces/ConnectionBanner';
import { SignedVolumeChip } from '../pieces/SignedVolumeChip';
import { SymbolIcon } from '../pieces/SymbolIcon';
import styles from './TradeOverviewPage.module.css';
import { useClosedTrade } from './useClosedTrade';

/** One closed trade. Found by its id, so that the page also opens from its address. */
export function TradeOverviewPage({ params: { accountId, orderId } }: PageProps<typeof routes.tradeOverview>) {
  const { t } = useTexts();
  const navigation = useService(NavigationKey);
  const { shown, failure, retry } = useClosedTrade(orderId);

  const history = routes.portfolio.location({ accountId, portfolioPageType: 'history' });
  const share = (symbolName: string): void => void navigation.push(routes.shareTrade.location({ accountId, orderId, symbolName }));

  return (
    <Screen
      title={t('trade_overview_page_title')}
      onBack={() => navigation.pop(undefined, history)}
      actions={
        <>
          {shown && <IconButton icon="share" label={t('label_share')} onPress={() => share(shown.trade.symbol)} />}
          <SupportChatButton screenName="tradeOverview" />
        </>
      }
    >
      {shown ? (
        <Overview {...shown} />
      ) : failure !== undefined ? (
        <ErrorView failure={failure} onRetry={retry} />
      ) : (
        <>
          <ConnectionBanner />
          <div className={styles.loading} aria-hidden="true">
            <Skeleton width={180} height={44} />
            <Skeleton height={232} radius={20} />
          </div>
        </>
      )}
    </Screen>
  );
}

interface OverviewProps {
  readonly trade: ClosedTrade;
  readonly account: TradingAccount;
  readonly symbol: TradingSymbol | undefined;
}

function Overview({ trade, account, symbol }: OverviewProps) {
  const { t, locale } = useTexts();
  const { id, symbol: name, price, closePrice, profit, digits = 5 } = trade;
  return (
    <>
      <div className={styles.headline}>
        <p className={styles.result} data-sign={trendOf(profit)}>
          <strong>
            <AmountText>{formatMoney(profit, { showPlus: true, digits: currencyDigits(currencySign(account)) })}</AmountText>
          </strong>{' '}
          {currencyWord(account)}
        </p>
        <AccountLine account={account} />
      </div>
      <Card>
        <p className={styles.symbol}>
          <SymbolIcon name={name} symbol={symbol} />
          {name}
        </p>
        <Facts
          rows={[
            [t('trade_overview_type_volume_title'), <SignedVolumeChip key="volume" volume={signedVolume(trade)} />],
            [
              t('trade_overview_price_title'),
              // From opening to closing price in the reading direction. Prices alone say nothing about it.
              <span key="prices" className={styles.prices} dir={directionOf(locale)}>
                {formatPrice(price, digits)}
                {closePrice && (
                  <>
                    <Icon name="arrowEnd" size={16} />
                    {formatPrice(closePrice, digits)}
                  </>
                )}
              </span>,
            ],
            [t('trade_overview_trade_id_title'), id],
          ]}
        />
      </Card>
    </>
  );
}
