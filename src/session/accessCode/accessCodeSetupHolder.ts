import type { Logger } from '../../core/logger';
import type { Navigation } from '../../core/navigation';
import { routes } from '../../core/routes';
import { type Handlers, StateHolder } from '../../core/stateHolder';
import type { Analytics } from '../../platform/analytics/analytics';
import type { AccessLock } from '../model/accessLock';
import type { AuthService } from '../model/authService';
import type { AccessCodeBehavior, AccessCodeParams } from './accessCodeHolder';
import { codeLength } from './codeLength';
import type { Key } from './DigitKeyboard';
import type { Feedback } from './feedback';

export type AccessCodeSetupEvent =
  | { readonly type: 'LoadAccessCodeSetupEvent' }
  | { readonly type: 'DigitPushedAccessCodeSetupEvent'; readonly digit: Key }
  | { readonly type: 'CorrectCodeEnteredAccessCodeSetupEvent'; readonly code: string }
  | { readonly type: 'ConfirmButtonPushedAccessCodeSetupEvent' }
  | { readonly type: 'SkipButtonPushedAccessCodeSetupEvent' }
  | { readonly type: 'LocalAuthPassedAccessCodeSetupEvent' };

export interface AccessCodeSetupModel {
  readonly currentFragment: 'code' | 'biometric';
  readonly behavior: AccessCodeBehavior;
  readonly code: string;
  readonly repeatCode: string;
  /** The repetition is complete and differs. */
  readonly isMismatch: boolean;
  /** The new code is the one in use. */
  readonly isOldCode: boolean;
  readonly isBusy: boolean;
  /** What is left is to open the app. */
  readonly isSet: boolean;
  readonly isBiometricMissing: boolean;
}

type Session = Pick<AuthService, 'setCode' | 'open'> & {
  readonly lock: Pick<AccessLock, 'isPresentCode' | 'canUseBiometrics' | 'setBiometricUsed' | 'endPermit'>;
};

interface Services {
  readonly params: AccessCodeParams;
  readonly session: Session;
  readonly navigation: Navigation;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly feedback: Feedback;
  readonly log: Logger;
}

/** Sets the access code after a sign-in, changes it, or switches unlocking by touch or face. */
export class AccessCodeSetupHolder extends StateHolder<AccessCodeSetupEvent, AccessCodeSetupModel, Services> {
  protected readonly name = 'AccessCodeSetupBloc';
  /** Whether the new code is the one in use; the comparison takes its time. */
  #isPresent: Promise<boolean> = Promise.resolve(false);

  constructor(services: Services) {
    const { behavior } = services.params;
    const data: AccessCodeSetupModel = {
      currentFragment: behavior === 'set-biometrics' ? 'biometric' : 'code',
      behavior,
      code: '',
      repeatCode: '',
      isMismatch: false,
      isOldCode: false,
      isBusy: false,
      isSet: false,
      isBiometricMissing: false,
    };
    super(services, { data }, { type: 'LoadAccessCodeSetupEvent' });
  }

  override dispose(): void {
    this.services.session.lock.endPermit();
    super.dispose();
  }

  protected readonly handlers: Handlers<AccessCodeSetupEvent> = {
    LoadAccessCodeSetupEvent: async () => {
      if (this.services.params.behavior === 'set-biometrics') await this.#switchBiometrics();
    },

    DigitPushedAccessCodeSetupEvent: async ({ digit }) => {
      const model = this.state.data;
      if (!model || model.isBusy || digit === 'exit') return;
      if (digit === 'delete') return this.#delete(model);
      if (model.code.length < codeLength) return this.#addToCode(model.code + digit);
      if (model.repeatCode.length < codeLength && !model.isOldCode) await this.#addToRepetition(model.code, model.repeatCode + digit);
    },

    CorrectCodeEnteredAccessCodeSetupEvent: ({ code }) =>
      this.#busily(async () => {
        if ((await this.#isPresent) || this.isDisposed) return this.changeData({ isBusy: false });
        await this.services.session.setCode(code);
        if (this.services.params.behavior !== 'standard') {
          if (!this.isDisposed)
            this.services.navigation.replace(routes.accessCodeSetupSuccess.location({ behavior: this.services.params.behavior }), {
              isSet: true,
            });
          return;
        }
        this.changeData({ isSet: true });
        if (await this.services.session.lock.canUseBiometrics()) this.changeData({ currentFragment: 'biometric', isBusy: false });
        else await this.#open();
      }),

    ConfirmButtonPushedAccessCodeSetupEvent: () => this.#switchBiometrics(),

    SkipButtonPushedAccessCodeSetupEvent: () =>
      this.#busily(async () => {
        await this.services.session.lock.setBiometricUsed(false);
        await this.#open();
      }),

    LocalAuthPassedAccessCodeSetupEvent: () => this.#busily(() => this.#open()),
  };

  #delete({ code, repeatCode }: AccessCodeSetupModel): void {
    if (code === '') return;
    this.services.feedback.key();
    if (repeatCode) this.changeData({ repeatCode: repeatCode.slice(0, -1), isMismatch: false });
    else this.changeData({ code: code.slice(0, -1), isOldCode: false });
  }

  async #addToCode(code: string): Promise<void> {
    this.services.feedback.key();
    this.changeData({ code });
    if (this.services.params.behavior !== 'change-pin-code' || code.length < codeLength) return;
    this.#isPresent = this.services.session.lock.isPresentCode(code);
    const isOldCode = await this.#isPresent;
    // The repetition may have begun, or another code.
    if (!isOldCode || this.state.data?.code !== code) return;
    this.services.feedback.wrongCode();
    this.changeData({ isOldCode, repeatCode: '', isMismatch: false });
  }

  async #addToRepetition(code: string, repeatCode: string): Promise<void> {
    const isComplete = repeatCode.length === codeLength;
    const isMismatch = isComplete && repeatCode !== code;
    this.changeData({ repeatCode, isMismatch });
    if (isMismatch) this.services.feedback.wrongCode();
    else this.services.feedback.key();
    if (!isComplete || isMismatch) return;
    this.services.analytics.logEvent('set_unlock_pin');
    await this.add({ type: 'CorrectCodeEnteredAccessCodeSetupEvent', code });
  }

  #switchBiometrics(): Promise<void> {
    const { behavior, requestedBiometricsSetEnable = true } = this.services.params;
    const isWanted = behavior !== 'set-biometrics' || requestedBiometricsSetEnable;
    return this.#busily(async () => {
      if (isWanted && !(await this.services.session.lock.canUseBiometrics()))
        return this.changeData({ isBusy: false, isBiometricMissing: true });
      if (!(await this.services.session.lock.setBiometricUsed(isWanted))) return this.changeData({ isBusy: false });
      this.services.analytics.logEvent('set_unlock_biometrics');
      if (behavior !== 'set-biometrics') await this.#open();
      else if (!this.isDisposed) this.services.navigation.pop();
    });
  }

  async #open(): Promise<void> {
    await this.services.session.open();
    this.services.analytics.logEvent('log_in_success');
  }

  async #busily(run: () => Promise<void>): Promise<void> {
    this.changeData({ isBusy: true, isBiometricMissing: false });
    try {
      await run();
    } catch (error) {
      this.changeData({ isBusy: false });
      throw error;
    }
  }
}
