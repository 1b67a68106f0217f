import { filter, firstValueFrom, type Observable } from 'rxjs';
import { NetworkUnavailableFailure } from '../../backend/http/failures';
import { FieldFailure } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { Analytics } from '../../platform/analytics/analytics';
import type { AccessLock, Permit } from '../model/accessLock';
import type { AuthService } from '../model/authService';
import type { Vibration } from './vibration';

export type AccessCodeBehavior = 'standard' | Permit;

export interface AccessCodeParams {
  readonly behavior: AccessCodeBehavior;
  readonly requestedBiometricsSetEnable?: boolean | undefined;
}

export type AccessCodeEvent =
  | { readonly type: 'LoadAccessCodeAuthEvent' }
  | { readonly type: 'CodeEntered'; readonly code: string }
  | { readonly type: 'ExitButtonPushed' }
  | { readonly type: 'UseCodeButtonPushed' }
  | { readonly type: 'TryAgainButtonPushed' }
  | { readonly type: 'LoginLinkPushed' };

export interface AccessCodeAuthModel {
  /** The last code was wrong; true for the time of a short animation. */
  readonly isWrongCode: boolean;
  /** Milliseconds until another attempt is allowed. */
  readonly pauseLeft: number;
  /** The code or biometrics was accepted, but the app needs the network to open. */
  readonly isWaitingForNetwork: boolean;
  readonly currentFragment: 'code' | 'biometric';
  readonly showTryAgain: boolean;
}

type Session = Pick<AuthService, 'unlock' | 'unlockWithBiometrics' | 'open' | 'signOut'> & {
  readonly lock: Pick<AccessLock, 'confirm' | 'endPermit' | 'canOpenWithBiometrics' | 'pauseLeft'>;
};

export interface AccessCodeServices {
  readonly params: AccessCodeParams;
  readonly navigation: Navigation;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly vibration: Vibration;
  readonly log: Logger;
}

interface Services extends AccessCodeServices {
  readonly session: Session;
  readonly isOnline$: Observable<boolean>;
}

const shakeTime = 600;

const start: AccessCodeAuthModel = {
  isWrongCode: false,
  pauseLeft: 0,
  isWaitingForNetwork: false,
  currentFragment: 'code',
  showTryAgain: false,
};

class WrongCodeFailure extends FieldFailure {
  override readonly name = 'WrongCodeFailure';
  constructor() {
    super('code', { l10NKey: 'wrong_access_code_message', defaultValue: 'Incorrect, try again' });
  }
}

/** Unlocks the app by code or biometrics, or confirms the code before a change. */
export class AccessCodeHolder extends StateHolder<AccessCodeEvent, AccessCodeAuthModel, Services> {
  protected readonly name = 'AccessCodeAuthBloc';
  protected override readonly eventSuffix = 'AccessCodeEvent';
  #counting: ReturnType<typeof setTimeout> | undefined;
  #shaking: ReturnType<typeof setTimeout> | undefined;

  constructor(services: Services) {
    super(services, { data: start }, { type: 'LoadAccessCodeAuthEvent' });
  }

  override dispose(): void {
    clearTimeout(this.#counting);
    clearTimeout(this.#shaking);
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

    CodeEntered: async ({ code }) => {
      this.changeData({ isWrongCode: false });
      if (await this.#isRight(code)) return;
      this.services.vibration.wrongCode();
      await this.#showPause();
      this.#shake();
      throw new WrongCodeFailure();
    },

    ExitButtonPushed: async () => {
      if (this.services.params.behavior === 'standard') await this.#signOut();
      else this.services.navigation.pop();
    },

    UseCodeButtonPushed: () => this.changeData({ currentFragment: 'code', showTryAgain: false }),

    TryAgainButtonPushed: () => this.#askDevice(),

    LoginLinkPushed: async () => {
      await this.#signOut();
      void this.services.navigation.push(routes.login.location());
    },
  };

  #shake(): void {
    if (this.isDisposed) return;
    clearTimeout(this.#shaking);
    this.changeData({ isWrongCode: true });
    this.#shaking = setTimeout(() => this.changeData({ isWrongCode: false }), shakeTime);
  }

  async #signOut(): Promise<void> {
    this.change({ isLoading: true });
    await this.services.session.signOut();
    this.change({ isLoading: false });
  }

  async #isRight(code: string): Promise<boolean> {
    const { params, session, navigation } = this.services;
    const { behavior, requestedBiometricsSetEnable } = params;
    if (behavior === 'standard') return this.#unlock(() => session.unlock(code));
    if (!(await session.lock.confirm(code, behavior))) return false;
    // The user has gone back during the check, which cancels the change.
    if (this.isDisposed) session.lock.endPermit();
    else navigation.replace(routes.accessCodeSetup.location({ behavior, requestedBiometricsSetEnable }));
    return true;
  }

  /** False if the code or biometrics was wrong. If it was right, the app opens as soon as there is a network. */
  async #unlock(open: () => Promise<boolean>): Promise<boolean> {
    const { session, analytics, isOnline$ } = this.services;
    const isCode = this.state.data?.currentFragment === 'code';
    try {
      if (!(await open())) return false;
      analytics.logEvent('application_unlocked', { unlock_type: isCode ? 'pin' : 'biometrics' });
      return true;
    } catch (error) {
      if (!(error instanceof NetworkUnavailableFailure)) throw error;
    }
    this.changeData({ isWaitingForNetwork: true });
    // The network may be back before its loss was reported.
    await firstValueFrom(isOnline$.pipe(filter(Boolean)));
    this.changeData({ isWaitingForNetwork: false });
    return this.isDisposed || this.#unlock(() => session.open().then(() => true));
  }

  /** Checked every second, because other tabs count attempts too. */
  async #showPause(): Promise<void> {
    const pauseLeft = await this.services.session.lock.pauseLeft();
    this.changeData({ pauseLeft });
    if (pauseLeft > 0 && !this.isDisposed) this.#counting = setTimeout(() => void this.#showPause(), pauseLeft % 1000 || 1000);
  }

  /** The prompt can be repeated until it succeeds. */
  async #askDevice(): Promise<void> {
    this.changeData({ showTryAgain: false });
    let isOpen = false;
    try {
      isOpen = await this.#unlock(() => this.services.session.unlockWithBiometrics());
    } finally {
      this.changeData({ showTryAgain: !isOpen });
    }
  }
}
