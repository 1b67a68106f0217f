import type { Logger } from '../../core/logger';
import { type Handlers, StateHolder } from '../../core/stateHolder';
import type { Analytics } from '../../platform/analytics/analytics';
import { ResendCountdown } from '../model/resendCountdown';
import type { Registration } from './registration';

type CodeEvent =
  | { readonly type: 'SubmitVerificationCodeEvent'; readonly code: string }
  | { readonly type: 'ResendVerificationCodeEvent' }
  | { readonly type: 'DecreaseTimerEvent'; readonly remaining: number };

interface CodeData {
  /** Milliseconds until the code may be asked for again. */
  readonly remaining: number;
  /** The last code was sent from this page. */
  readonly isResent: boolean;
  readonly isResending: boolean;
}

interface Services {
  readonly registration: Pick<Registration, 'lead' | 'verify' | 'resendCode'>;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly onAccepted: () => void;
  readonly log: Logger;
}

/** The code by which somebody proves that the contacts are theirs. */
export class CodeHolder extends StateHolder<CodeEvent, CodeData, Services> {
  protected readonly name = 'VerificationCodeBloc';
  readonly #countdown = new ResendCountdown((remaining) => void this.add({ type: 'DecreaseTimerEvent', remaining }));

  constructor(services: Services) {
    super(services, { data: { remaining: 0, isResent: false, isResending: false } });
    this.#countdown.start(services.registration.lead?.sentAt);
  }

  override dispose(): void {
    this.#countdown.stop();
    super.dispose();
  }

  protected readonly handlers: Handlers<CodeEvent> = {
    SubmitVerificationCodeEvent: async ({ code }) => {
      const { registration, analytics, onAccepted } = this.services;
      analytics.logEvent('reg_1.0_step2_verif_code_submitted');
      await registration.verify(code);
      if (!this.isDisposed) onAccepted();
    },

    ResendVerificationCodeEvent: async () => {
      if (this.state.data?.isResending) return;
      const { registration, analytics } = this.services;
      analytics.logEvent('reg_1.0_step2_verif_code_resent');
      this.changeData({ isResending: true });
      try {
        await registration.resendCode();
        if (this.isDisposed) return;
        this.#countdown.start();
        this.changeData({ isResent: true });
      } finally {
        this.changeData({ isResending: false });
      }
    },

    DecreaseTimerEvent: ({ remaining }) => this.changeData({ remaining }),
  };
}
