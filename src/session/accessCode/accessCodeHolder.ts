import type { Logger } from '../../core/logger';
import type { Navigation } from '../../core/navigation';
import { routes } from '../../core/routes';
import { type Handlers, StateHolder } from '../../core/stateHolder';
import type { Analytics } from '../../platform/analytics/analytics';
import type { AccessLock, Permit } from '../model/accessLock';
import type { AuthService } from '../model/authService';
import { codeLength } from './codeLength';
import type { Key } from './DigitKeyboard';
import type { Feedback } from './feedback';

export type AccessCodeBehavior = 'standard' | Permit;

export interface AccessCodeParams {
  readonly behavior: AccessCodeBehavior;
  readonly requestedBiometricsSetEnable?: boolean | undefined;
}

export type AccessCodeEvent =
  | { readonly type: 'LoadAccessCodeAuthEvent' }
  | { readonly type: 'DigitPushedAccessCodeEvent'; readonly digit: Key }
  | { readonly type: 'ClearCodeAccessCodeEvent' }
  | { readonly type: 'UseCodeButtonPushedAccessCodeEvent' }
  | { readonly type: 'TryAgainButtonPushedAccessCodeEvent' }
  | { readonly type: 'LoginLinkPushedAccessCodeEvent' };

export interface AccessCodeAuthModel {
  readonly code: string;
  /** A complete code is being compared, or the app is being opened. */
  readonly isBusy: boolean;
  /** Stays until the next digit. */
  readonly isWrongCode: boolean;
  readonly isShaking: boolean;
  readonly currentFragment: 'code' | 'biometric';
  readonly showTryAgain: boolean;
}

type Session = Pick<AuthService, 'unlock' | 'unlockWithBiometrics' | 'signOut'> & {
  readonly lock: Pick<AccessLock, 'confirm' | 'endPermit' | 'canOpenWithBiometrics'>;
};

interface Services {
  readonly params: AccessCodeParams;
  readonly session: Session;
  readonly navigation: Navigation;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly feedback: Feedback;
  readonly log: Logger;
}

const shakeTime = 600;

const start: AccessCodeAuthModel = {
  code: '',
  isBusy: false,
  isWrongCode: false,
  isShaking: false,
  currentFragment: 'code',
  showTryAgain: false,
};

/** Opens the app with the access code or by touch, or asks for the code before it is changed. */
export class AccessCodeHolder extends StateHolder<AccessCodeEvent, AccessCodeAuthModel, Services> {
  protected readonly name = 'AccessCodeAuthBloc';
  #clearing: ReturnType<typeof setTimeout> | undefined;

  constructor(services: Services) {
    super(services, { data: start }, { type: 'LoadAccessCodeAuthEvent' });
  }

  override dispose(): void {
    clearTimeout(this.#clearing);
    super.dispose();
  }

  protected readonly handlers: Handlers<AccessCodeEvent> = {
    LoadAccessCodeAuthEvent: async () => {
      if (this.services.params.behavior !== 'standard') return;
      if (!(await this.services.session.lock.canOpenWithBiometrics())) return;
      this.changeData({ currentFragment: 'biometric' });
      await this.#askDevice();
    },

    DigitPushedAccessCodeEvent: async ({ digit }) => {
      const model = this.state.data;
      if (!model || model.isBusy) return;
      if (digit === 'exit') return this.#exit();
      if (digit === 'delete') {
        if (model.code === '' || model.isShaking) return;
        this.services.feedback.key();
        return this.changeData({ code: model.code.slice(0, -1) });
      }
      if (model.code.length >= codeLength) return;
      this.services.feedback.key();
      const code = model.code + digit;
      this.changeData({ code, isWrongCode: false, isBusy: code.length === codeLength });
      if (code.length === codeLength) await this.#check(code);
    },

    ClearCodeAccessCodeEvent: () => this.changeData({ code: '', isShaking: false }),

    UseCodeButtonPushedAccessCodeEvent: () => this.changeData(start),

    TryAgainButtonPushedAccessCodeEvent: () => this.#askDevice(),

    LoginLinkPushedAccessCodeEvent: async () => {
      await this.#signOut();
      void this.services.navigation.push(routes.login.location());
    },
  };

  async #exit(): Promise<void> {
    if (this.services.params.behavior === 'standard') await this.#signOut();
    else this.services.navigation.pop();
  }

  async #signOut(): Promise<void> {
    this.change({ isLoading: true });
    await this.services.session.signOut();
    this.change({ isLoading: false });
  }

  async #check(code: string): Promise<void> {
    const { behavior, requestedBiometricsSetEnable } = this.services.params;
    try {
      const isRight = await (behavior === 'standard'
        ? this.services.session.unlock(code)
        : this.services.session.lock.confirm(code, behavior));
      if (!isRight) return this.#refuse();
    } catch (error) {
      // The code was right but the app could not be opened: it can be typed again.
      this.changeData({ code: '', isBusy: false });
      throw error;
    }
    if (behavior === 'standard') this.services.analytics.logEvent('application_unlocked', { unlock_type: 'pin' });
    // Whoever went back while the code was compared has given the change up.
    else if (this.isDisposed) this.services.session.lock.endPermit();
    else this.services.navigation.replace(routes.accessCodeSetup.location({ behavior, requestedBiometricsSetEnable }));
  }

  #refuse(): void {
    this.changeData({ isBusy: false, isWrongCode: true, isShaking: true });
    this.services.feedback.wrongCode();
    this.#clearing = setTimeout(() => void this.add({ type: 'ClearCodeAccessCodeEvent' }), shakeTime);
  }

  async #askDevice(): Promise<void> {
    this.changeData({ isBusy: true, showTryAgain: false });
    try {
      if (await this.services.session.unlockWithBiometrics())
        this.services.analytics.logEvent('application_unlocked', { unlock_type: 'biometrics' });
      else this.changeData({ isBusy: false, showTryAgain: true });
    } catch (error) {
      this.changeData({ isBusy: false, showTryAgain: true });
      throw error;
    }
  }
}
