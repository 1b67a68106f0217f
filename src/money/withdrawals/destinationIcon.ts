import type { IconName } from '../../design/icons/Icon';
import type { WithdrawalDestination } from './withdrawalDestination';

export const destinationIcon = ({ key }: WithdrawalDestination): IconName => (key.toLowerCase() === 'bank' ? 'bank' : 'wallet');
