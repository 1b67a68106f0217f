import { accountStatus, type TradingAccount } from '../model/account';

type CardTone = 'disabled' | 'demo' | 'ecn' | 'stp' | 'mini';

const tones = { ecn: 'ecn', premier: 'ecn', stp: 'stp', pro: 'stp', mini: 'mini', cent: 'mini' } as const;

/** The colours that an account is drawn in everywhere. */
export const cardTone = (account: TradingAccount): CardTone =>
  accountStatus(account) !== 'enabled' ? 'disabled' : account.isDemo ? 'demo' : tones[account.type];
