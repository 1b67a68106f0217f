import { tokenClaims } from '../../backend/http/tokenClaims';
import { optionalTime, required } from '../../core/wire/json';

export interface DeviceToken {
  readonly accessToken: string;
  readonly accessTokenExpiry: Date;
}

export interface TokenPair extends DeviceToken {
  readonly refreshToken: string;
  readonly refreshTokenExpiry: Date;
}

const expired = new Date(0);

/** Without a readable expiry, a token is refreshed before its first use. */
const readExpiry = (value: unknown): Date => optionalTime(value, 'accessTokenExpiry') ?? expired;

export function readTokenPair(json: unknown): TokenPair {
  const map = required(json, 'map', 'readTokenPair');
  return {
    accessToken: required(map.accessToken, 'string', 'accessToken'),
    accessTokenExpiry: readExpiry(map.accessTokenExpiry),
    refreshToken: required(map.refreshToken, 'string', 'refreshToken'),
    refreshTokenExpiry: readExpiry(map.refreshTokenExpiry),
  };
}

export function readDeviceToken(json: unknown): DeviceToken {
  const map = required(json, 'map', 'readDeviceToken');
  return {
    accessToken: required(map.accessToken, 'string', 'accessToken'),
    accessTokenExpiry: readExpiry(required(map.accessTokenExpiry, 'string', 'accessTokenExpiry')),
  };
}

const shortestLife = 5 * 60_000;

/**
 * Adjusts the expiry of a new token if the device's clock is ahead: otherwise it would look expired. If the estimate is too
 * long, the broker refuses the token and it is refreshed.
 */
export function justArrived<Token extends DeviceToken>(token: Token): Token {
  const { accessTokenExpiry } = token;
  if (accessTokenExpiry.getTime() === 0) return token;
  return { ...token, accessTokenExpiry: new Date(Math.max(accessTokenExpiry.getTime(), Date.now() + shortestLife)) };
}

const margin = 60_000;

/** Refreshed a minute early, so that it does not expire on the way. */
export const isExpired = (token: DeviceToken): boolean => token.accessTokenExpiry.getTime() - margin < Date.now();

/** Id of the user that a token belongs to. */
export function ownerOf({ accessToken }: DeviceToken): string | undefined {
  const { sub } = tokenClaims(accessToken);
  return typeof sub === 'string' ? sub : undefined;
}
