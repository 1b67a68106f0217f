import type { ReactNode } from 'react';
import { AccountLine } from '../../accounts/list/AccountLine';
import type { TradingAccount } from '../../accounts/model/account';
import { digitsOf } from '../../core/decimal';
import { formatPrice } from '../../l10n/money';
import { isPendingType, signedVolume } from '../model/orderRules';
import type { TradeRecord } from '../model/tradingHub';
import { SignedVolumeChip } from '../pieces/SignedVolumeChip';
import styles from './AskedOrder.module.css';

interface Props {
  readonly order: TradeRecord;
  readonly account: TradingAccount;
  /** At the end of the line. */
  readonly children?: ReactNode;
}

/** The order that a sheet asks about, and its account. */
export function AskedOrder({ order, account, children }: Props) {
  return (
    <div className={styles.asked}>
      <AccountLine account={account} />
      <p className={styles.order}>
        <span>
          <SignedVolumeChip volume={signedVolume(order)} isOutlined={isPendingType(order.type)} />{' '}
          <bdi dir="ltr">@ {formatPrice(order.price, order.digits ?? digitsOf(order.price))}</bdi>
        </span>
        {children && <span>{children}</span>}
      </p>
    </div>
  );
}
