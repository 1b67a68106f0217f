import { routes } from '../../core/routing/routes';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { AccessLock } from '../model/accessLock';
import type { AuthService } from '../model/authService';
import type { NewCredential } from '../model/biometrics';
import type { AccessCodeBehavior, AccessCodeServices } from './accessCodeHolder';

export type AccessCodeSetupEvent =
  | { readonly type: 'Load' }
  /** Still has to be repeated. */
  | { readonly type: 'CodeEntered'; readonly code: string }
  | { readonly type: 'CorrectCodeEntered'; readonly code: string }
  | { readonly type: 'CodeSet' }
  | { readonly type: 'ConfirmButtonPushed' }
  | { readonly type: 'SkipButtonPushed' }
  | { readonly type: 'LocalAuthPassed' };

export interface AccessCodeSetupModel {
  readonly currentFragment: 'code' | 'biometric';
  readonly behavior: AccessCodeBehavior;
  /** The current code, if it was typed as the new one. */
  readonly oldCode: string | undefined;
  readonly isBusy: boolean;
  /** The code is set; only opening the app is left. */
  readonly isSet: boolean;
  readonly isBiometricMissing: boolean;
  /** Biometrics would protect less than the code does on this device: the user has to confirm that. */
  readonly isBiometricWeak: boolean;
}

type Session = Pick<AuthService, 'setCode' | 'open'> & {
  readonly lock: Pick<AccessLock, 'isPresentCode' | 'canUseBiometrics' | 'enrolBiometrics' | 'setBiometrics' | 'endPermit'>;
};

interface Services extends AccessCodeServices {
  readonly session: Session;
}

/** Sets the access code after a sign-in, changes it, or switches biometrics. */
export class AccessCodeSetupHolder extends StateHolder<AccessCodeSetupEvent, AccessCodeSetupModel, Services> {
  protected readonly name = 'AccessCodeSetupBloc';
  protected override readonly eventSuffix = 'AccessCodeSetupEvent';
  /** Whether the new code equals the current one. The comparison takes a moment. */
  #isPresent: Promise<boolean> = Promise.resolve(false);
  #weakCredential: NewCredential | undefined;

  constructor(services: Services) {
    const { behavior } = services.params;
    const data: AccessCodeSetupModel = {
      currentFragment: behavior === 'set-biometrics' ? 'biometric' : 'code',
      behavior,
      oldCode: undefined,
      isBusy: false,
      isSet: false,
      isBiometricMissing: false,
      isBiometricWeak: false,
    };
    super(services, { data }, { type: 'Load' });
  }

  override dispose(): void {
    this.services.session.lock.endPermit();
    super.dispose();
  }

  protected readonly handlers: Handlers<AccessCodeSetupEvent> = {
    Load: async () => {
      if (this.services.params.behavior === 'set-biometrics') await this.#switchBiometrics();
    },

    CodeEntered: async ({ code }) => {
      const { params, session, vibration } = this.services;
      if (params.behavior !== 'change-pin-code') return;
      this.#isPresent = session.lock.isPresentCode(code);
      if (!(await this.#isPresent)) return;
      vibration.wrongCode();
      this.changeData({ oldCode: code });
    },

    CorrectCodeEntered: async ({ code }) => {
      const { params, session, navigation, analytics } = this.services;
      const { behavior } = params;
      analytics.logEvent('set_unlock_pin');
      if ((await this.#isPresent) || this.isDisposed) return;
      await session.setCode(code);
      if (behavior === 'standard') await this.add({ type: 'CodeSet' });
      else if (!this.isDisposed) navigation.replace(routes.accessCodeSetupSuccess.location({ behavior }), { isSet: true });
    },

    CodeSet: async () => {
      this.changeData({ isSet: true });
      if (await this.services.session.lock.canUseBiometrics()) this.changeData({ currentFragment: 'biometric' });
      else await this.#open();
    },

    ConfirmButtonPushed: () => this.#switchBiometrics(),

    SkipButtonPushed: () =>
      this.#busily(async () => {
        await this.services.session.lock.setBiometrics(undefined);
        await this.#open();
      }),

    LocalAuthPassed: () => this.#busily(() => this.#open()),
  };

  #switchBiometrics(): Promise<void> {
    const { behavior, requestedBiometricsSetEnable = true } = this.services.params;
    const { lock } = this.services.session;
    const isWanted = behavior !== 'set-biometrics' || requestedBiometricsSetEnable;
    return this.#busily(async () => {
      if (isWanted && !(await lock.canUseBiometrics())) return this.changeData({ isBusy: false, isBiometricMissing: true });
      const confirmed = this.#weakCredential;
      const credential = isWanted ? (confirmed ?? (await lock.enrolBiometrics())) : undefined;
      if (isWanted && !credential) return this.changeData({ isBusy: false });
      if (credential?.isWeak && !confirmed) {
        this.#weakCredential = credential;
        return this.changeData({ isBusy: false, isBiometricWeak: true });
      }
      await lock.setBiometrics(credential);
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
