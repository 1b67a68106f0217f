import type { TradingAccount } from '../../accounts/model/account';
import { AppException } from '../../core/failures';

/** Money requests name accounts by their number. Without one nothing may be sent, and the client has to hear of it. */
export function accountNumber({ number }: Pick<TradingAccount, 'number'>): number {
  const value = /^\d+$/.test(number) ? Number(number) : Number.NaN;
  if (Number.isSafeInteger(value)) return value;
  throw new AppException({ logged: `"${number}" is no account number` });
}
