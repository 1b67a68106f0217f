/** What was begun while the access code is typed. */
export class EarlyStart {
  /** Settled once a new client has their first accounts: whoever asks for the list before would open others. */
  accounts: Promise<unknown> = Promise.resolve();
}
