import type { TradingAccount } from '../model/account';

const tones = { ecn: 'ecn', premier: 'ecn', stp: 'stp', pro: 'stp', mini: 'mini', cent: 'mini' } as const;

export const typeTone = ({ type = 'ecn', isDemo }: Pick<TradingAccount, 'type' | 'isDemo'>) => (isDemo ? 'demo' : tones[type]);
