import { type Decimal, decimal, digitsOf } from '../../core/decimal';
import { formatMoney, formatNumber } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { AmountCard, type LimitBreach } from '../amounts/AmountCard';
import { CurrencyMark } from '../amounts/CurrencyMark';
import { CurrencySelector } from '../amounts/CurrencySelector';
import { OtherAmount } from '../amounts/OtherAmount';
import { currencyDisplay } from '../model/currency';
import { rateText } from '../model/rateText';
import { brokenLimit, type DepositFormData, hasFraction } from './depositForm';

interface Props {
  readonly data: DepositFormData;
  /** Refused by the broker. */
  readonly error: string | undefined;
  readonly isDisabled: boolean;
  readonly onAmount: (amount: string, isTyped: boolean) => void;
  readonly onCurrency: (code: string) => void;
}

const presets = [200, 500, 1000, 5000].map(decimal);
const breachTexts = { min: 'deposit_deposit_amount_min_error_field', max: 'deposit_deposit_amount_max_error_field' } as const;

/** All digits, as they are sent: some currencies have more than two decimals. */
const exact = (amount: Decimal): string => (digitsOf(amount) > 2 ? formatNumber(amount) : formatMoney(amount));

/** The amount that arrives on the account, and the price in the payment currency. */
export function DepositAmount({ data, error, isDisabled, onAmount, onCurrency }: Props) {
  const { t } = useTexts();
  const { provider, amount, conversion, paymentCurrency } = data;
  const { minAmount, maxAmount, accountCurrency, paymentCurrencies } = provider;
  const symbol = currencyDisplay(accountCurrency);
  const money = (value: typeof minAmount): string => formatMoney(value, { symbol });

  const broken = brokenLimit(amount, provider);
  const shownLimit = broken && money(broken.limit);
  const breach: LimitBreach | undefined =
    broken && shownLimit !== undefined
      ? { limit: broken.limit, shownLimit, text: t(breachTexts[broken.kind], { amount: shownLimit }) }
      : undefined;
  const { rate, commission } = conversion.status === 'done' ? conversion.rate : {};
  const isExchanged = accountCurrency.code !== paymentCurrency.code;

  return (
    <AmountCard
      label={t('deposit_deposit_amount_field')}
      value={amount}
      currency={accountCurrency.code}
      onChange={onAmount}
      unit={<CurrencyMark code={accountCurrency.code} />}
      note={`${money(minAmount)} – ${money(maxAmount)}`}
      presets={presets
        .filter((value) => value.gte(minAmount) && value.lte(maxAmount))
        .map((value) => ({ amount: value, text: money(value) }))}
      breach={breach}
      error={hasFraction(amount, provider) ? t('amount_without_decimals') : error}
      isDisabled={isDisabled}
    >
      <OtherAmount
        label={t('deposit_you_pay')}
        status={data.isChangingCurrency ? 'asking' : conversion.status}
        amount={conversion.status === 'done' ? exact(conversion.amount) : undefined}
        rate={rate && isExchanged ? rateText(accountCurrency.code, rate, paymentCurrency.code) : undefined}
        commission={commission}
        onRetry={() => onAmount(amount, false)}
        currency={paymentCurrency.code}
        unit={
          <CurrencySelector
            label={t('symbols_column_currency')}
            codes={paymentCurrencies.map(({ code }) => code)}
            value={paymentCurrency.code}
            onChange={onCurrency}
            isDisabled={isDisabled || data.isChangingCurrency}
          />
        }
      />
    </AmountCard>
  );
}
