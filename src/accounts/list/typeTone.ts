import type { AccountType } from '../model/account';

const tones = { ecn: 'ecn', premier: 'ecn', stp: 'stp', pro: 'stp', mini: 'mini', cent: 'mini' } as const;

export const typeTone = ({ type, isDemo }: { readonly type: AccountType; readonly isDemo: boolean }) => (isDemo ? 'demo' : tones[type]);
