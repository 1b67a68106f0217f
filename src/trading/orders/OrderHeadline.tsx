import { AccountLine } from '../../accounts/list/AccountLine';
import type { TradingAccount } from '../../accounts/model/account';
import { SpokenText } from '../../design/text/SpokenText';
import { formatNumber } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { isPendingType, sideOf, signedVolume } from '../model/orderRules';
import type { TradeRecord } from '../model/tradingHub';
import { LiveProfit } from '../pieces/LiveProfit';
import { SignedVolumeChip } from '../pieces/SignedVolumeChip';
import styles from './OrderHeadline.module.css';

interface Props {
  readonly order: TradeRecord;
  readonly account: TradingAccount;
}

/** The main figure: the profit of a trade, the quantity of a pending order. Below it the account. */
export function OrderHeadline({ order, account }: Props) {
  const { t } = useTexts();
  const side = t(sideOf(order.type) === 'sell' ? 'trade_buttons_sell_label' : 'trade_buttons_buy_label');
  return (
    <div className={styles.headline}>
      {isPendingType(order.type) ? (
        <strong>
          {side} {formatNumber(order.volume)}
        </strong>
      ) : (
        <>
          <strong>
            <SpokenText>{t('portfolio_close_all_orders_profit_title')} </SpokenText>
            <LiveProfit of={order.id} />
          </strong>
          <SignedVolumeChip volume={signedVolume(order)} />
        </>
      )}
      <AccountLine account={account} />
    </div>
  );
}
