import { readFileSync, renameSync, writeFileSync } from 'node:fs';
import type { Saved, World } from './world';

/** Keeps the state across restarts. */
export class StateFile {
  readonly #world: World;
  readonly #path: string;
  #written = '';

  constructor(world: World, path: string) {
    this.#world = world;
    this.#path = path;
  }

  /** Uses the seed data if there is no readable file. A corrupt file is renamed, never overwritten. */
  load(): void {
    let text: string;
    try {
      text = readFileSync(this.#path, 'utf8');
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return;
      throw error;
    }
    try {
      this.#world.load(JSON.parse(text) as Saved);
    } catch (error) {
      const aside = `${this.#path}.unreadable`;
      renameSync(this.#path, aside);
      this.#world.reset();
      console.error(`The kept state cannot be read and was put aside as ${aside}.`, error);
    }
  }

  /** Writes a temporary file first, so that a crash keeps the old state intact. */
  save(): void {
    const text = JSON.stringify(this.#world.save());
    if (text === this.#written) return;
    const beside = `${this.#path}.new`;
    writeFileSync(beside, text);
    renameSync(beside, this.#path);
    this.#written = text;
  }
}
