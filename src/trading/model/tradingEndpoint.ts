import type { TradingAccount } from '../../accounts/model/account';
import { Endpoints } from '../../backend/http/endpoints';
import { TokenProviderKey } from '../../backend/http/tokenProvider';
import type { HubEndpoint } from '../../backend/hub/hubSocket';
import type { Container } from '../../core/container';
import { quoteSocket } from './quotes/quoteSocket';

export const tradingEndpoint = (container: Container, { serverId }: Pick<TradingAccount, 'serverId'>): HubEndpoint => ({
  endpoints: container.get(Endpoints),
  hub: ['trading', serverId, 'trade'],
  tokens: container.get(TokenProviderKey),
  socket: quoteSocket,
});
