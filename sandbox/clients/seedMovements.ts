import type { Market } from '../market/market';
import { moneyText } from '../market/rates';
import { holdsMoney, movementStatus, movementType } from './movementStatus';
import type { Movement } from './state';

/** History records of the movements that add up to the accounts' seed balances. */
export function seedMovements(market: Market): Movement[] {
  return market.ledger.seedMovements.flatMap(({ id, accountId, kind, amount, status, time }) => {
    const account = market.ledger.account(accountId);
    if (!account) return [];
    const text = moneyText(amount, account.currency);
    const [from, to] = kind === 'withdrawal' ? [account.number, ''] : ['', account.number];
    const other = { deposit: 'Visa / Mastercard', withdrawal: 'Bank', transfer: 'E-wallet', bonus: 'Bonus', rebate: 'Rebate' }[kind];
    return {
      id,
      clientId: account.clientId,
      accountNumber: account.number,
      date: time,
      type: movementType[kind],
      subType: { deposit: 3, withdrawal: 1, transfer: -1, bonus: -1, rebate: 4 }[kind],
      title: kind === 'transfer' ? 'Transfer' : other,
      amount: text,
      currency: account.currency,
      accountAmount: kind === 'withdrawal' ? `-${text}` : text,
      ...(kind === 'transfer' && { walletAmount: `-${text}` }),
      from,
      fromText: from === '' ? other : 'Trading account',
      to,
      toText: to === '' ? other : 'Trading account',
      status,
      booked: holdsMoney(movementType[kind], status),
      log: [{ date: time, from: movementStatus.undefined, to: status }],
    };
  });
}
