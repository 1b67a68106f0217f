import { accountStatus, type TradingAccount } from '../model/account';
import { typeTone } from './typeTone';

/** The colours that an account is drawn in everywhere. */
export const cardTone = (account: TradingAccount) => (accountStatus(account) === 'enabled' ? typeTone(account) : 'disabled');
