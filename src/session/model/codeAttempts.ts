import { required } from '../../core/wire/json';
import type { SecretStore } from './secretStore';

const attemptsKey = 'secureStorageAccessCodeAttemptsKey';

interface Attempts {
  /** Wrong codes in a row. */
  readonly wrong: number;
  /** When the last one was typed, in milliseconds since 1970. */
  readonly at: number;
}

const none: Attempts = { wrong: 0, at: 0 };
const free = 5;
const firstPause = 30_000;
const longestPause = 1_800_000;

/** The fifth wrong code in a row is followed by a pause, and each further one by one twice as long. */
const pauseAfter = (wrong: number): number => (wrong < free ? 0 : Math.min(firstPause * 2 ** (wrong - free), longestPause));

function readAttempts(text: string): Attempts {
  const map = required(JSON.parse(text), 'map', 'readAttempts');
  return { wrong: required(map.wrong, 'int', 'wrong'), at: required(map.at, 'int', 'at') };
}

/** Counts wrong access codes, over reloads and tabs, so that nobody can try them all. */
export class CodeAttempts {
  readonly #store: SecretStore;

  constructor(store: SecretStore) {
    this.#store = store;
  }

  /** Milliseconds until the next code may be typed. */
  async pauseLeft(): Promise<number> {
    const { wrong, at } = await this.#read();
    const pause = pauseAfter(wrong);
    // A clock that was put back: the pause begins anew, and ends.
    if (pause > 0 && at > Date.now()) await this.#write(wrong);
    return Math.min(pause, Math.max(0, at + pause - Date.now()));
  }

  /** Before the code is compared, else a reload in between would undo it. */
  async add(): Promise<void> {
    const { wrong } = await this.#read();
    await this.#write(wrong + 1);
  }

  clear(): Promise<void> {
    return this.#store.remove(attemptsKey);
  }

  async #read(): Promise<Attempts> {
    const text = await this.#store.read(attemptsKey);
    return text ? readAttempts(text) : none;
  }

  #write(wrong: number): Promise<void> {
    const attempts: Attempts = { wrong, at: Date.now() };
    return this.#store.write(attemptsKey, JSON.stringify(attempts));
  }
}
