import { readFileSync, renameSync, writeFileSync } from 'node:fs';
import type { Saved, World } from './world';

/** Keeps the state over restarts. */
export class StateFile {
  readonly #world: World;
  readonly #path: string;
  #written = '';

  constructor(world: World, path: string) {
    this.#world = world;
    this.#path = path;
  }

  /** Without a readable file the seed data stay; an unreadable one is put aside, never overwritten. */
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

  /** Written beside the file first, so that a crash leaves the old state whole. */
  save(): void {
    const text = JSON.stringify(this.#world.save());
    if (text === this.#written) return;
    const beside = `${this.#path}.new`;
    writeFileSync(beside, text);
    renameSync(beside, this.#path);
    this.#written = text;
  }
}
