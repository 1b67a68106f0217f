import { ServiceKey } from '../../core/container';

/** Provides the tokens for calls and refreshes them before they expire. */
export interface TokenProvider {
  /** Undefined when nobody is signed in. */
  userToken(): Promise<string | undefined>;
  /** For calls that need no user. */
  deviceToken(): Promise<string>;
  /** Marks a refused token as expired. If it is still the current one, the next caller gets a new one. */
  expire(token: string): void;
}

export const TokenProviderKey = new ServiceKey<TokenProvider>('TokenProvider');
