import { BehaviorSubject } from 'rxjs';
import { routes } from '../../core/routing/routes';

/** Pages that open above the current one, which keeps its state. */
const names = ['changeLanguage', 'chat'] as const;
type Overlay = (typeof names)[number];

interface CoveredOverlay {
  readonly name: Overlay;
  /** History index of the page below it. */
  readonly index: number;
}

export class Overlays {
  /** The page above the one in the address. */
  readonly top = new BehaviorSubject<Overlay | undefined>(undefined);
  /** Details of a failure, above the page on which it happened: passed to the error page. */
  readonly details = new BehaviorSubject<unknown>(undefined);
  /** The chat, if the user has left it for another page: it stays hidden with its text until they come back. */
  readonly covered = new BehaviorSubject<CoveredOverlay | undefined>(undefined);

  /** False if the location is a page of its own. */
  open(location: string, extra?: unknown): boolean {
    if (extra !== undefined && location === routes.error.location()) {
      this.details.next(extra);
      return true;
    }
    const overlay = names.find((name) => routes[name].location() === location);
    if (!overlay) return false;
    if (overlay === this.covered.value?.name) this.covered.next(undefined);
    this.top.next(overlay);
    return true;
  }

  get isOpen(): boolean {
    return this.top.value !== undefined || this.details.value !== undefined;
  }

  /** Closes the topmost one: the chat may have been opened from the details. */
  close = (): void => (this.top.value === undefined ? this.details : this.top).next(undefined);

  /** Another page opens. */
  leave(): void {
    this.top.next(undefined);
    this.details.next(undefined);
  }

  closeAll(): void {
    this.leave();
    this.covered.next(undefined);
  }

  /** Another page opens above the one at `index`. */
  cover(index: number): void {
    if (this.top.value === 'chat') this.covered.next({ name: 'chat', index });
  }

  /** Shows the covered overlay again when the user is back on its page. */
  returnTo(index: number): void {
    const { value } = this.covered;
    if (!value || index > value.index) return;
    if (index === value.index) this.top.next(value.name);
    this.covered.next(undefined);
  }
}
