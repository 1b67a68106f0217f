import { entryKey, silentHistory } from '../../core/routing/routerInternals';
import { addEntryAbove, returnSilently } from '../layers/backButton';

/** Browsers keep 50 to 100 entries and drop the app's own first. Payment pages add about ten. */
const maxEntries = 30;

/**
 * The history entries that the pages of a frame add. The back button would step through them inside the frame, and without
 * the frame it would need a press for each. Entries of the app below and between them let the app hear the button.
 */
export class FrameHistory {
  readonly #state = history.state as object | null;
  /** Only browsers with the Navigation API. */
  readonly #entry = window.navigation?.currentEntry?.key;
  readonly #first: number;
  #covered: number;
  #isClosed = false;

  constructor() {
    this.#push();
    this.#first = history.length;
    this.#covered = this.#first;
  }

  /** Call it after each step of the frame, unless the back button should step back inside the frame. */
  cover(): void {
    if (this.#isClosed || !this.#isCurrent || history.length <= this.#covered) return;
    this.#push();
    this.#covered = history.length;
  }

  get isFlooded(): boolean {
    return !this.#isClosed && this.#isCurrent && (history.length - this.#first > maxEntries || this.#isAppLost);
  }

  /** Removes the entries. Call it without the frame and before the app navigates. */
  async close(): Promise<void> {
    if (this.#isClosed) return;
    this.#isClosed = true;
    if (!this.#isCurrent) return;
    const isLost = this.#isAppLost;
    await returnSilently(() => {
      const { navigation } = window;
      if (navigation && this.#entry !== undefined && !isLost) {
        navigation.traverseTo(this.#entry);
        return;
      }
      // Without forward entries the length is the current position.
      this.#push();
      history.go(isLost ? 1 - history.length : this.#first - 1 - history.length);
    });
    if (isLost) silentHistory.replace(this.#state);
  }

  #push(): void {
    addEntryAbove(this.#state);
  }

  /** The browser has dropped the entry of the page. */
  get #isAppLost(): boolean {
    return this.#entry !== undefined && !window.navigation?.entries().some(({ key }) => key === this.#entry);
  }

  /** The app has opened no other page. */
  get #isCurrent(): boolean {
    return history.state === null || entryKey(history.state) === entryKey(this.#state);
  }
}
