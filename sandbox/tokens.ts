/** Owner of an access token. Device tokens have no client. */
export interface Bearer {
  readonly kind: 'client' | 'device';
  readonly clientId?: string;
}

/** Checks an access token; undefined = missing, unknown or expired. */
export type CheckToken = (token: string | undefined) => Bearer | undefined;
