import type { Logger } from '../../core/log/logger';
import type { Handlers } from '../../core/state/stateHolder';
import type { Analytics } from '../../platform/analytics/analytics';
import { ResendHolder } from '../model/resendHolder';
import type { Registration } from './model/registration';

type CodeEvent = { readonly type: 'SubmitVerificationCodeEvent'; readonly code: string } | { readonly type: 'ResendVerificationCodeEvent' };

interface Services {
  readonly registration: Pick<Registration, 'lead' | 'isCodeUsedUp' | 'verify' | 'resendCode'>;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly onAccepted: () => void;
  readonly log: Logger;
}

/** Verifies the contacts by a code. */
export class CodeHolder extends ResendHolder<CodeEvent, Services> {
  protected readonly name = 'VerificationCodeBloc';

  constructor(services: Services) {
    super(services, services.registration.lead?.sentAt);
  }

  get isCodeUsedUp(): boolean {
    return this.services.registration.isCodeUsedUp;
  }

  protected readonly handlers: Handlers<CodeEvent> = {
    SubmitVerificationCodeEvent: async ({ code }) => {
      const { registration, analytics, onAccepted } = this.services;
      analytics.logEvent('reg_1.0_step2_verif_code_submitted');
      await registration.verify(code);
      if (!this.isDisposed) onAccepted();
    },

    ResendVerificationCodeEvent: () =>
      this.resend(() => {
        const { registration, analytics } = this.services;
        analytics.logEvent('reg_1.0_step2_verif_code_resent');
        return registration.resendCode();
      }),
  };
}
