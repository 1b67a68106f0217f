import type { MoneyUnit } from '../../accounts/model/account';
import type { Decimal } from '../../core/decimal';

const centsIn = ({ type }: MoneyUnit): number => (type === 'cent' ? 100 : 1);

export const toCurrency = (amount: Decimal, unit: MoneyUnit): Decimal => amount.div(centsIn(unit));
export const fromCurrency = (amount: Decimal, unit: MoneyUnit): Decimal => amount.times(centsIn(unit));
