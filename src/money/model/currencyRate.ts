import type { HttpClient } from '../../backend/http/httpClient';
import { currencyDigits } from '../../core/currencyDigits';
import { type Decimal, round } from '../../core/decimal';
import { required } from '../../core/wire/json';
import { optionalDecimal } from '../../core/wire/readDecimal';

const currencyRateTransactionTypes = ['deposit', 'withdraw'] as const;
type CurrencyRateTransactionType = (typeof currencyRateTransactionTypes)[number];

/** A conversion by the broker. */
export interface CurrencyRate {
  readonly rate: Decimal | undefined;
  readonly toAmount: Decimal | undefined;
  readonly commission: Decimal | undefined;
}

/** An amount to convert. */
export interface PaymentAmountRequest {
  readonly transactionType: CurrencyRateTransactionType;
  readonly fromCurrency: string;
  readonly toCurrency: string;
  readonly amount: Decimal;
}

export const requestCurrencyRate = (
  client: Pick<HttpClient, 'send'>,
  { transactionType, fromCurrency, toCurrency, amount }: PaymentAmountRequest,
): Promise<CurrencyRate> =>
  client.send(
    {
      area: 'payments',
      path: 'currency-rate',
      bearer: 'user',
      query: { transactionType: currencyRateTransactionTypes.indexOf(transactionType), fromCurrency, toCurrency, amount: amount.toFixed() },
    },
    (value) => {
      const json = required(value, 'map', 'currencyRate');
      const toAmount = optionalDecimal(json.toAmount, 'toAmount');
      return {
        rate: optionalDecimal(json.rate, 'rate'),
        toAmount: toAmount && round(toAmount, currencyDigits(toCurrency)),
        commission: optionalDecimal(json.commission, 'commission'),
      };
    },
  );
