import type { ReactNode } from 'react';
import { currencySign, type TradingAccount } from '../../accounts/model/account';
import { AmountVisibility, maskAmounts } from '../../accounts/model/amountVisibility';
import { zero } from '../../core/decimal';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { NumericStepperField } from '../../design/fields/NumericStepperField';
import type { FieldBinding } from '../../design/form/useForm';
import { TaggedText } from '../../design/text/TaggedText';
import { trendOf } from '../../design/trendOf';
import { formatMoney, formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { LiveProfits } from '../model/liveProfits';
import { isSameLevel, type Level } from '../model/orderRules';
import type { CheckedOrder } from './checkOrder';
import styles from './LevelField.module.css';
import { levelDigits, type OrderEntries } from './orderEntries';
import { levelNames } from './orderTexts';

interface Props {
  readonly level: Level;
  readonly entries: OrderEntries;
  readonly checked: CheckedOrder;
  readonly field: FieldBinding<string>;
  readonly account: TradingAccount;
  readonly onStep: (isUp: boolean, count: number) => void;
  readonly look?: 'row' | 'bare';
  /** Switches between price and money. */
  readonly unit?: ReactNode;
}

/** Stop loss or take profit of an order, with its result in money. */
export function LevelField({ level, entries, checked, field, account, onStep, look = 'bare', unit }: Props) {
  const { t } = useTexts();
  return (
    <NumericStepperField
      {...field}
      {...{ look, unit, onStep }}
      label={t(levelNames[level])}
      // Like all amounts of money, also in dinars: "1,500" is no fraction.
      digits={entries[level].mode === 'price' ? entries.terms.digits : Math.min(levelDigits(entries, 'usd'), 2)}
      isDisabled={account.readOnly}
      note={<Outlook {...{ level, entries, checked, account }} />}
    />
  );
}

const whenClosed = {
  takeProfit: { price: 'stop_loss_take_profit_mode_price_subtitle', usd: 'take_profit_mode_usd_subtitle' },
  stopLoss: { price: 'stop_loss_take_profit_mode_price_subtitle', usd: 'stop_loss_mode_usd_subtitle' },
} as const;

function Outlook({ level, entries, checked, account }: Pick<Props, 'level' | 'entries' | 'checked' | 'account'>) {
  const isShown = useValue(useService(AmountVisibility).isShown$);
  const profits = useService(LiveProfits);
  const { t } = useTexts();
  const { terms, opened, prices } = entries;
  const { mode } = entries[level];
  const { price, profit: result } = checked.levels[level];
  if (!prices || !price) return opened ? null : t(whenClosed[level][mode]);
  if (mode === 'usd') return t('terminal_trading_popup_price_level_hint', { price: formatPrice(price, terms.digits) });

  const charges = (opened && profits.readCharges(opened.id)) ?? zero;
  const profit = result?.plus(charges);
  // The result of the order being typed is always shown.
  const isTyped = !opened || !isSameLevel(price, opened[level]);
  const value =
    profit && maskAmounts(formatMoney(profit, { symbol: currencySign(account), showPlus: true, hasCents: true }), isShown || isTyped);
  // A stop loss that follows the price can be in profit.
  const isWin = profit?.eq(0) ? level === 'takeProfit' : profit?.gt(0);
  return (
    <span className={styles.outlook}>
      {profit && value && (
        <span data-sign={trendOf(profit) ?? 'none'}>
          <TaggedText text={isWin ? t('transaction_full_profit_value', { value }) : t('transaction_full_loss_value', { value })} />
        </span>
      )}
      {opened && (
        <span>
          {t('transaction_full_setting_distance_label')} {formatPrice(price.minus(checked.price).abs(), terms.digits)}
        </span>
      )}
    </span>
  );
}
