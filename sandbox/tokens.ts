/** Whom an access token speaks for. A device token has no client. */
export interface Bearer {
  readonly kind: 'client' | 'device';
  readonly clientId?: string;
}

/** Checks an access token; undefined = missing, unknown or expired. */
export type CheckToken = (token: string | undefined) => Bearer | undefined;
