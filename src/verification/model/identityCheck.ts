/** One visit to the outside service that looks at papers and faces. */
export interface IdentityCheckSession {
  /** `account`: who is the client? `selfie`: is it them before the phone? */
  readonly kind: 'account' | 'selfie';
  /** Sends the outcome. */
  readonly finish: (isPassed: boolean) => Promise<void>;
  /** The client has left the app. */
  readonly signal: AbortSignal;
}
