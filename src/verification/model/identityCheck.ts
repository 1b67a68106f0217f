/** One session with the identity service. */
export interface IdentityCheckSession {
  /** `account`: verifies the identity, `selfie`: verifies that the user is present. */
  readonly kind: 'account' | 'selfie';
  /** Sends the result. */
  readonly finish: (isPassed: boolean) => Promise<void>;
  /** Aborted at sign-out. */
  readonly signal: AbortSignal;
}
