import { accountStatus, type TradingAccount } from '../model/account';
import { typeTone } from './typeTone';

export const cardTone = (account: TradingAccount) => (accountStatus(account) === 'enabled' ? typeTone(account) : 'disabled');
