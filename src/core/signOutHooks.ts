/** Everything that has to forget the user at sign-out, whatever ended the session. */
export class SignOutHooks {
  readonly #hooks: (() => unknown)[] = [];

  add(hook: () => unknown): void {
    this.#hooks.push(hook);
  }

  /** A failing hook does not stop the others. */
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
