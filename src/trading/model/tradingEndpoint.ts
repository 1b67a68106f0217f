import type { TradingAccount } from '../../accounts/model/account';
import { Endpoints } from '../../backend/http/endpoints';
import { TokenProviderKey } from '../../backend/http/tokenProvider';
import type { HubEndpoint } from '../../backend/hub/hubSocket';
import type { Container } from '../../core/container';

/** Where an account's trading server is reached. */
export const tradingEndpoint = (container: Container, { serverId }: TradingAccount): HubEndpoint => [
  container.get(Endpoints),
  ['trading', serverId, 'trade'],
  container.get(TokenProviderKey),
];
