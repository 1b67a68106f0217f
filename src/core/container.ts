/** Services are registered under their class, or under a named key where there is no class. */
export type Key<T> = (abstract new (...args: never[]) => T) | ServiceKey<T>;

export class ServiceKey<T> {
  declare readonly type: T;
  readonly name: string;
  constructor(name: string) {
    this.name = name;
  }
}

type Build<T> = (container: Container) => T;

interface Entry {
  readonly build: Build<unknown>;
  instance?: unknown;
  ready?: Promise<void>;
}

interface Disposable {
  dispose(): void | Promise<void>;
}

/** Services by key, in scopes: the base scope lives as long as the app, the user scope from sign-in to sign-out. */
export class Container {
  readonly #scopes: Map<Key<unknown>, Entry>[] = [new Map()];

  singleton<T>(key: Key<T>, build: Build<T>): void {
    this.#register(key, { build });
  }

  /** Built at once, after the services in `after`. `allReady` waits for it. */
  asyncSingleton<T>(key: Key<T>, build: (container: Container) => Promise<T>, after: readonly Key<unknown>[] = []): void {
    const entry: Entry = { build };
    this.#register(key, entry);
    entry.ready = Promise.all(after.map((each) => this.#entry(each).ready))
      .then(() => build(this))
      .then((instance) => {
        entry.instance = instance;
      });
    // `allReady` reports the failure; without a caller it must not count as unhandled.
    entry.ready.catch(() => undefined);
  }

  get<T>(key: Key<T>): T {
    const entry = this.#entry(key);
    if (entry.instance !== undefined) return entry.instance as T;
    if (entry.ready) throw new Error(`You tried to access an instance of ${key.name} that is not ready yet`);
    entry.instance = entry.build(this);
    return entry.instance as T;
  }

  /** Waits for all async services. Resolves with the errors of those that could not be built. */
  async allReady(): Promise<readonly unknown[]> {
    const endings = await Promise.allSettled(this.#scopes.flatMap((scope) => [...scope.values()].map((entry) => entry.ready)));
    return endings.flatMap((ending) => (ending.status === 'rejected' ? [ending.reason] : []));
  }

  pushScope(): void {
    this.#scopes.push(new Map());
  }

  /** Disposes the services of the newest scope, newest first. Resolves with the errors of failed disposals. */
  async popScope(): Promise<readonly unknown[]> {
    if (this.#scopes.length === 1) throw new Error('The base scope stays');
    const entries = [...(this.#scopes.pop()?.values() ?? [])].reverse();
    const failures: unknown[] = [];
    for (const { instance } of entries) {
      try {
        if (isDisposable(instance)) await instance.dispose();
      } catch (error) {
        failures.push(error);
      }
    }
    return failures;
  }

  #register(key: Key<unknown>, entry: Entry): void {
    const scope = this.#scopes.at(-1);
    if (!scope || scope.has(key)) throw new Error(`${key.name} is already registered`);
    scope.set(key, entry);
  }

  #entry(key: Key<unknown>): Entry {
    for (let i = this.#scopes.length - 1; i >= 0; i--) {
      const entry = this.#scopes[i]?.get(key);
      if (entry) return entry;
    }
    throw new Error(`${key.name} is not registered`);
  }
}

function isDisposable(value: unknown): value is Disposable {
  return typeof value === 'object' && value !== null && 'dispose' in value;
}
