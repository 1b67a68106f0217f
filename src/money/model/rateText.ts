import type { Decimal } from '../../core/decimal';
import { formatNumber } from '../../l10n/money';

/** For example "1 USD = 0.9243 EUR". */
export const rateText = (from: string, rate: Decimal, to: string): string => `1 ${from} = ${formatNumber(rate.prec(6))} ${to}`;
