/** One session with the identity service. */
export interface IdentityCheckSession {
  /** Lets the service's page open the user's check. */
  readonly accessToken: string;
  /** Called when the token has expired. */
  readonly renewToken: () => Promise<string>;
  readonly log: (line: string) => void;
  /** Aborted at sign-out. */
  readonly signal: AbortSignal;
  /** Aborted when the user leaves the page that asked for the check. */
  readonly left: AbortSignal;
}
