import { ServiceKey } from '../../core/container';

/** Gives the tokens that calls carry; renews them before they end. */
export interface TokenProvider {
  /** The signed-in user's token; none when nobody is signed in. */
  userToken(): Promise<string | undefined>;
  /** The token of this device, for calls that need no user. */
  deviceToken(): Promise<string>;
  /** The broker refused this token: if it is still the present one, the next caller gets a new one. */
  expire(token: string): void;
}

export const TokenProviderKey = new ServiceKey<TokenProvider>('TokenProvider');
