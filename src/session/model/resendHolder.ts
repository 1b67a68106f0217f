import { type HolderServices, StateHolder } from '../../core/state/stateHolder';

/** Whether another code can be requested. */
interface Resending {
  /** Milliseconds until then. */
  readonly remaining: number;
  /** The last code was sent from this page. */
  readonly isResent: boolean;
  readonly isResending: boolean;
}

const wait = 60_000;

/** Base of pages that ask for a code: handles the wait for another one. */
export abstract class ResendHolder<Event extends { readonly type: string }, Services extends HolderServices> extends StateHolder<
  Event,
  Resending,
  Services
> {
  /** Too many wrong codes were typed: only another one helps, and the user need not wait for it. */
  abstract readonly isCodeUsedUp: boolean;
  #timer: ReturnType<typeof setInterval> | undefined;

  constructor(services: Services, sentAt?: number) {
    super(services, { data: { remaining: 0, isResent: false, isResending: false } });
    this.#countDown(sentAt);
  }

  override dispose(): void {
    clearInterval(this.#timer);
    super.dispose();
  }

  protected async resend(send: () => Promise<void>): Promise<void> {
    if (this.state.data?.isResending) return;
    this.changeData({ isResending: true });
    try {
      await send();
      if (this.isDisposed) return;
      this.#countDown();
      this.changeData({ isResent: true });
    } finally {
      this.changeData({ isResending: false });
    }
  }

  /** Timers of hidden pages run late, so the remaining time is calculated from the clock. */
  #countDown(sentAt = Date.now()): void {
    let since = sentAt;
    const tick = (): void => {
      // If the clock was set back, the wait restarts instead of lasting for hours.
      since = Math.min(since, Date.now());
      const remaining = this.isCodeUsedUp ? 0 : Math.max(0, Math.round((since + wait - Date.now()) / 1000) * 1000);
      if (remaining === 0) clearInterval(this.#timer);
      this.changeData({ remaining });
    };
    clearInterval(this.#timer);
    this.#timer = setInterval(tick, 1000);
    tick();
  }
}
