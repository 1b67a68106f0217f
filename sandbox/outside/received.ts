const kept = 5000;

/** What the simulated external services received, oldest first. */
export class Received {
  events: readonly object[] = [];
  identities: readonly object[] = [];
  errors: readonly object[] = [];
  pushes: readonly object[] = [];

  add(kind: 'events' | 'identities' | 'errors' | 'pushes', ...entries: readonly object[]): void {
    this[kind] = [...this[kind], ...entries].slice(-kept);
  }

  clear(): void {
    this.events = this.identities = this.errors = this.pushes = [];
  }
}
