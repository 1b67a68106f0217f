import { localNotes } from '../../backend/storage/localNotes';
import { required } from '../../core/wire/json';
import type { SecretStore } from './secretStore';

const attemptsKey = 'secureStorageAccessCodeAttemptsKey';

interface Attempts {
  /** Consecutive wrong codes. */
  readonly wrong: number;
  /** Time of the last one, in milliseconds since 1970. */
  readonly at: number;
}

const none: Attempts = { wrong: 0, at: 0 };
const free = 5;
const firstPause = 30_000;
const longestPause = 1_800_000;
/** After this many the password is needed: somebody who sets the clock forward ends every pause. */
const maxWrong = 10;

/** After the fifth wrong code there is a delay, which doubles with each further one. */
const pauseAfter = (wrong: number): number => (wrong < free ? 0 : Math.min(firstPause * 2 ** (wrong - free), longestPause));

function readAttempts(text: string | undefined): Attempts {
  if (!text) return none;
  const map = required(JSON.parse(text), 'map', 'readAttempts');
  return { wrong: required(map.wrong, 'int', 'wrong'), at: required(map.at, 'int', 'at') };
}

/** Counts wrong access codes across reloads and tabs, to prevent brute force. On a full phone only the note is stored. */
export class AccessCodeAttempts {
  readonly #store: SecretStore;

  constructor(store: SecretStore) {
    this.#store = store;
  }

  /** Milliseconds until the next attempt is allowed. */
  async pauseLeft(): Promise<number> {
    const { wrong, at } = await this.#read();
    const pause = pauseAfter(wrong);
    // The clock was set back: the delay restarts, so that it still ends.
    if (pause > 0 && at > Date.now()) await this.#write(wrong);
    return Math.min(pause, Math.max(0, at + pause - Date.now()));
  }

  /** Call it before the comparison, so that a reload cannot undo the count. Returns how many more are allowed. */
  async add(): Promise<number> {
    const wrong = (await this.#read()).wrong + 1;
    await this.#write(wrong);
    return maxWrong - wrong;
  }

  clear(): Promise<void> {
    localNotes.write(attemptsKey, undefined);
    return this.#store.remove(attemptsKey);
  }

  async #read(): Promise<Attempts> {
    const stored = readAttempts(await this.#store.read(attemptsKey));
    const kept = readAttempts(localNotes.read(attemptsKey));
    return kept.wrong < stored.wrong ? stored : kept;
  }

  #write(wrong: number): Promise<void> {
    const text = JSON.stringify({ wrong, at: Date.now() } satisfies Attempts);
    localNotes.write(attemptsKey, text);
    return this.#store.write(attemptsKey, text);
  }
}
