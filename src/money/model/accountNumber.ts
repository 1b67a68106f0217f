import type { TradingAccount } from '../../accounts/model/account';
import { AppException } from '../../core/failures';

/** Money requests identify accounts by number. Without a valid one the request must not be sent. */
export function accountNumber({ number }: Pick<TradingAccount, 'number'>): number {
  const value = /^\d+$/.test(number) ? Number(number) : Number.NaN;
  if (Number.isSafeInteger(value)) return value;
  throw new AppException({ logged: `"${number}" is no account number` });
}
