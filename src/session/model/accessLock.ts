import { BehaviorSubject, Subject } from 'rxjs';
import type { AccessCodeAttempts } from './accessCodeAttempts';
import type { AccessCodeStore } from './accessCodeStore';
import { type Biometrics, biometricCredentialKey, type NewCredential } from './biometrics';
import { newSealKey, type SealKey } from './sealed';
import type { SecretStore } from './secretStore';
import { NotConfirmedFailure, SessionEndedFailure } from './sessionFailures';
import type { SessionTabs } from './sessionTabs';

/** The one change that a confirmed access code allows. */
export type Permit = 'change-pin-code' | 'set-biometrics';

export const biometricIsUsedKey = 'secureStorageBiometricIsUsedKey';

type Codes = Pick<AccessCodeStore, 'has' | 'open' | 'set' | 'clear'>;
type Attempts = Pick<AccessCodeAttempts, 'pauseLeft' | 'add' | 'clear'>;
type Authenticator = Pick<Biometrics, 'isAvailable' | 'isEnrolled' | 'enrol' | 'open'>;

/** The app lock. It opens by access code or biometrics, and only an open lock can be changed. */
export class AccessLock {
  readonly isBiometricUsed$ = new BehaviorSubject(false);
  /** Emits after too many wrong codes in a row. */
  readonly tooManyCodes = new Subject<void>();
  readonly #codes: Codes;
  readonly #attempts: Attempts;
  readonly #biometrics: Authenticator;
  readonly #secrets: SecretStore;
  readonly #tabs: Pick<SessionTabs, 'exclusively'>;
  #hasCode = false;
  #key: SealKey | undefined;
  #permit: Permit | undefined;
  /** Incremented for each user, so that operations of a previous one have no effect. */
  #session = 0;

  constructor(codes: Codes, attempts: Attempts, biometrics: Authenticator, secrets: SecretStore, tabs: Pick<SessionTabs, 'exclusively'>) {
    this.#codes = codes;
    this.#attempts = attempts;
    this.#biometrics = biometrics;
    this.#secrets = secrets;
    this.#tabs = tabs;
  }

  get hasCode(): boolean {
    return this.#hasCode;
  }

  /** The code was typed or set since the start. */
  get isOpen(): boolean {
    return this.#key !== undefined;
  }

  /** Encrypts the session's secrets. Known once the lock is open. */
  get key(): SealKey | undefined {
    return this.#key;
  }

  get permit(): Permit | undefined {
    return this.#permit;
  }

  /** Restores the stored lock; false if there is none. */
  async restore(): Promise<boolean> {
    const session = this.#session;
    const [hasCode, isUsed] = await Promise.all([this.#codes.has(), this.#secrets.read(biometricIsUsedKey)]);
    if (session !== this.#session) return false;
    this.#hasCode = hasCode;
    this.isBiometricUsed$.next(isUsed?.toLowerCase() === 'true');
    return hasCode;
  }

  /** Resets the lock in memory; the next user sets a new code. */
  reset(): void {
    this.#session++;
    this.#hasCode = false;
    this.#key = undefined;
    this.#permit = undefined;
    this.isBiometricUsed$.next(false);
  }

  /** Steps that delete the lock from the device. Separate, so that one failure does not skip the others. */
  clearing(): readonly (() => Promise<void>)[] {
    return [
      () => this.#codes.clear(),
      () => this.#attempts.clear(),
      () => this.#secrets.remove(biometricCredentialKey),
      () => this.#secrets.write(biometricIsUsedKey, 'false'),
    ];
  }

  async isPresentCode(code: string): Promise<boolean> {
    return (await this.#codes.open(code)) !== undefined;
  }

  /** Milliseconds until another attempt is allowed. */
  pauseLeft(): Promise<number> {
    return this.#attempts.pauseLeft();
  }

  async open(code: string): Promise<boolean> {
    if (!this.#hasCode) throw new SessionEndedFailure();
    let left = 1;
    // Tabs take turns: otherwise simultaneous attempts would count as one.
    const attempt = (): Promise<SealKey | undefined> =>
      this.#tabs.exclusively('qrv-access-code', async () => {
        if ((await this.#attempts.pauseLeft()) > 0) return undefined;
        // Both take time. The result counts only once the attempt is stored.
        const [key, remaining] = await Promise.all([this.#codes.open(code), this.#attempts.add()]);
        left = remaining;
        return left < 0 ? undefined : key;
      });
    const isRight = await this.#openWith(attempt);
    if (!isRight && left <= 0) this.tooManyCodes.next();
    return isRight;
  }

  async openWithBiometrics(): Promise<boolean> {
    return this.isBiometricUsed$.value && this.#openWith(() => this.#biometrics.open());
  }

  /** Checks the current code and, if it is right, allows one change. */
  async confirm(code: string, purpose: Permit): Promise<boolean> {
    const isRight = await this.open(code);
    if (isRight) this.#permit = purpose;
    return isRight;
  }

  /** The change is done or cancelled: the next one needs a new confirmation. */
  endPermit(): void {
    this.#permit = undefined;
  }

  /** The first code after a sign-in, or a new one after a confirmation. */
  async setCode(code: string): Promise<void> {
    const isFirst = !this.#hasCode;
    if (!isFirst && this.#permit !== 'change-pin-code') throw new NotConfirmedFailure();
    const session = this.#session;
    const key = this.#key ?? newSealKey();
    await this.#codes.set(code, key, () => session === this.#session);
    this.#checkStill(session);
    this.#hasCode = true;
    this.#key = key;
    // After the first code, the user is asked whether to use biometrics.
    this.#permit = isFirst ? 'set-biometrics' : undefined;
  }

  canUseBiometrics(): Promise<boolean> {
    return this.#biometrics.isAvailable();
  }

  /** Biometrics is switched on and available. */
  async canOpenWithBiometrics(): Promise<boolean> {
    return this.isBiometricUsed$.value && (await this.#biometrics.isEnrolled());
  }

  /** Asks the device for a credential; undefined if its prompt was refused. */
  async enrolBiometrics(): Promise<NewCredential | undefined> {
    this.#checkBiometricPermit();
    const session = this.#session;
    const credential = this.#key && (await this.#biometrics.enrol(this.#key));
    this.#checkStill(session);
    return credential;
  }

  /** Switches biometrics on with a new credential, or off. That needs only the code: the device's credential may be gone. */
  async setBiometrics(credential: NewCredential | undefined): Promise<void> {
    this.#checkBiometricPermit();
    const session = this.#session;
    const isUsed = credential !== undefined;
    // Written together: a sign-out clears both, or comes before both.
    await Promise.all([
      isUsed ? this.#secrets.write(biometricCredentialKey, credential.entry) : this.#secrets.remove(biometricCredentialKey),
      this.#secrets.write(biometricIsUsedKey, String(isUsed)),
    ]);
    this.#checkStill(session);
    this.#permit = undefined;
    this.isBiometricUsed$.next(isUsed);
  }

  async #openWith(ask: () => Promise<SealKey | undefined>): Promise<boolean> {
    const session = this.#session;
    const key = await ask();
    this.#checkStill(session);
    if (!key) return false;
    this.#key = key;
    await this.#attempts.clear();
    return true;
  }

  #checkBiometricPermit(): void {
    if (this.#permit !== 'set-biometrics') throw new NotConfirmedFailure();
  }

  #checkStill(session: number): void {
    if (session !== this.#session) throw new SessionEndedFailure();
  }
}
