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

/** Without an expiry that can be read, a token is renewed before its first use. */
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
 * A token that has just come. On a device whose clock runs ahead it looks old, so that its life counts from now; should
 * it be shorter, the broker refuses the token and gets asked for the next one.
 */
export function justArrived<Token extends DeviceToken>(token: Token): Token {
  const { accessTokenExpiry } = token;
  if (accessTokenExpiry.getTime() === 0) return token;
  return { ...token, accessTokenExpiry: new Date(Math.max(accessTokenExpiry.getTime(), Date.now() + shortestLife)) };
}

const margin = 60_000;

/** A token is renewed a minute before its end, so that it does not expire on the way. */
export const isExpired = (token: DeviceToken): boolean => token.accessTokenExpiry.getTime() - margin < Date.now();

/** The client that a token speaks for, as far as it tells. */
export function ownerOf({ accessToken }: DeviceToken): string | undefined {
  const { sub } = tokenClaims(accessToken);
  return typeof sub === 'string' ? sub : undefined;
}
