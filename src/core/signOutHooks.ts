/** All that knows something of the client and has to forget it, whatever ended the session. Each feature adds its own. */
export class SignOutHooks {
  readonly #hooks: (() => unknown)[] = [];

  add(hook: () => unknown): void {
    this.#hooks.push(hook);
  }

  /** Every hook runs, whatever became of the others. */
  async run(onFailure: (error: unknown) => void): Promise<void> {
    for (const hook of this.#hooks) {
      try {
        await hook();
      } catch (error) {
        onFailure(error);
      }
    }
  }
}
