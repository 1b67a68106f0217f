import { filter, type Observable, skip } from 'rxjs';
import { NetworkUnavailableFailure } from '../../backend/http/failures';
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
  | { readonly type: 'LoginLinkPushedAccessCodeEvent' }
  | { readonly type: 'NetworkReturnedAccessCodeEvent' };

export interface AccessCodeAuthModel {
  readonly code: string;
  /** A complete code is being compared, or the app is being opened. */
  readonly isBusy: boolean;
  /** Stays until the next digit. */
  readonly isWrongCode: boolean;
  readonly isShaking: boolean;
  /** Milliseconds until a code may be typed again. */
  readonly pauseLeft: number;
  /** The code or touch was right; the app opens as soon as there is a network. */
  readonly isWaitingForNetwork: boolean;
  readonly currentFragment: 'code' | 'biometric';
  readonly showTryAgain: boolean;
}

type Session = Pick<AuthService, 'unlock' | 'unlockWithBiometrics' | 'open' | 'signOut'> & {
  readonly lock: Pick<AccessLock, 'confirm' | 'endPermit' | 'canOpenWithBiometrics' | 'pauseLeft'>;
};

interface Services {
  readonly params: AccessCodeParams;
  readonly session: Session;
  readonly navigation: Navigation;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly feedback: Feedback;
  readonly isOnline: Observable<boolean>;
  readonly log: Logger;
}

const shakeTime = 600;

const start: AccessCodeAuthModel = {
  code: '',
  isBusy: false,
  isWrongCode: false,
  isShaking: false,
  pauseLeft: 0,
  isWaitingForNetwork: false,
  currentFragment: 'code',
  showTryAgain: false,
};

/** Opens the app with the access code or by touch, or asks for the code before it is changed. */
export class AccessCodeHolder extends StateHolder<AccessCodeEvent, AccessCodeAuthModel, Services> {
  protected readonly name = 'AccessCodeAuthBloc';
  #clearing: ReturnType<typeof setTimeout> | undefined;
  #counting: ReturnType<typeof setTimeout> | undefined;

  constructor(services: Services) {
    super(services, { data: start }, { type: 'LoadAccessCodeAuthEvent' });
    this.follow(services.isOnline.pipe(skip(1), filter(Boolean)), () => ({ type: 'NetworkReturnedAccessCodeEvent' }));
  }

  override dispose(): void {
    clearTimeout(this.#clearing);
    clearTimeout(this.#counting);
    super.dispose();
  }

  protected readonly handlers: Handlers<AccessCodeEvent> = {
    LoadAccessCodeAuthEvent: async () => {
      await this.#showPause();
      if (this.services.params.behavior !== 'standard') return;
      if (!(await this.services.session.lock.canOpenWithBiometrics())) return;
      this.changeData({ currentFragment: 'biometric' });
      await this.#askDevice();
    },

    DigitPushedAccessCodeEvent: async ({ digit }) => {
      const model = this.state.data;
      if (!model || (model.isBusy && !(digit === 'exit' && model.isWaitingForNetwork))) return;
      if (digit === 'exit') return this.#exit();
      if (model.pauseLeft > 0) return;
      if (digit === 'delete') {
        if (model.code === '' || model.isShaking) return;
        this.services.feedback.key();
        return this.changeData({ code: model.code.slice(0, -1) });
      }
      if (model.code.length >= codeLength) return;
      this.services.feedback.key();
      const code = model.code + digit;
      this.changeData({ code, isWrongCode: false, isBusy: code.length === codeLength });
      if (code.length === codeLength) await this.#busily(() => this.#check(code));
    },

    ClearCodeAccessCodeEvent: () => this.changeData({ code: '', isShaking: false }),

    UseCodeButtonPushedAccessCodeEvent: () => this.changeData({ ...start, pauseLeft: this.state.data?.pauseLeft ?? 0 }),

    TryAgainButtonPushedAccessCodeEvent: () => this.#askDevice(),

    LoginLinkPushedAccessCodeEvent: async () => {
      await this.#signOut();
      void this.services.navigation.push(routes.login.location());
    },

    NetworkReturnedAccessCodeEvent: async () => {
      const { session } = this.services;
      if (!this.state.data?.isWaitingForNetwork) return;
      this.changeData({ isWaitingForNetwork: false });
      await this.#busily(async () => void (await this.#unlock(() => session.open().then(() => true))));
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
    const { params, session, navigation } = this.services;
    const { behavior, requestedBiometricsSetEnable } = params;
    if (behavior === 'standard') {
      if (!(await this.#unlock(() => session.unlock(code)))) await this.#refuse();
      return;
    }
    if (!(await session.lock.confirm(code, behavior))) return this.#refuse();
    // Whoever went back while the code was compared has given the change up.
    if (this.isDisposed) session.lock.endPermit();
    else navigation.replace(routes.accessCodeSetup.location({ behavior, requestedBiometricsSetEnable }));
  }

  /** False when the code or touch was wrong. What is right stays so: without a network the app opens when that returns. */
  async #unlock(open: () => Promise<boolean>): Promise<boolean> {
    const isCode = this.state.data?.currentFragment === 'code';
    try {
      if (!(await open())) return false;
      this.services.analytics.logEvent('application_unlocked', { unlock_type: isCode ? 'pin' : 'biometrics' });
    } catch (error) {
      if (!(error instanceof NetworkUnavailableFailure)) throw error;
      this.changeData({ isWaitingForNetwork: true });
    }
    return true;
  }

  async #refuse(): Promise<void> {
    this.changeData({ isBusy: false, isWrongCode: true, isShaking: true });
    this.services.feedback.wrongCode();
    this.#clearing = setTimeout(() => void this.add({ type: 'ClearCodeAccessCodeEvent' }), shakeTime);
    await this.#showPause();
  }

  /** Asked for anew each second: another tab may count as well. */
  async #showPause(): Promise<void> {
    const pauseLeft = await this.services.session.lock.pauseLeft();
    this.changeData({ pauseLeft });
    if (pauseLeft > 0 && !this.isDisposed) this.#counting = setTimeout(() => void this.#showPause(), pauseLeft % 1000 || 1000);
  }

  async #askDevice(): Promise<void> {
    this.changeData({ isBusy: true, showTryAgain: false });
    await this.#busily(async () => {
      if (!(await this.#unlock(() => this.services.session.unlockWithBiometrics()))) this.changeData({ isBusy: false, showTryAgain: true });
    });
  }

  /** After a failure the code can be typed, or the device asked, once more. */
  async #busily(run: () => Promise<void>): Promise<void> {
    try {
      await run();
    } catch (error) {
      this.changeData({ code: '', isBusy: false, showTryAgain: true });
      throw error;
    }
  }
}
