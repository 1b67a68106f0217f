/** One session with the identity service. */
export interface IdentityCheckSession {
  /** `account`: verifies the identity, `selfie`: verifies that the user is present. */
  readonly kind: 'account' | 'selfie';
  /** Sends the result. */
  readonly finish: (isPassed: boolean) => Promise<void>;
  /** Aborted at sign-out. */
  readonly signal: AbortSignal;
  /** Aborted when the user leaves the page that asked for the check: then it does not open any more. */
  readonly left: AbortSignal;
}
