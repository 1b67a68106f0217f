import { BehaviorSubject } from 'rxjs';
import { type Biometrics, biometricCredentialKey } from './biometrics';
import type { CodeAttempts } from './codeAttempts';
import type { CodeStore } from './codeStore';
import type { SecretStore } from './secretStore';
import { NotConfirmedFailure, SessionEndedFailure } from './sessionFailures';

/** What the access code was confirmed for, once. */
export type Permit = 'change-pin-code' | 'set-biometrics';

const biometricIsUsedKey = 'secureStorageBiometricIsUsedKey';

type Codes = Pick<CodeStore, 'has' | 'matches' | 'set' | 'clear'>;
type Attempts = Pick<CodeAttempts, 'pauseLeft' | 'add' | 'clear'>;
type Authenticator = Pick<Biometrics, 'isAvailable' | 'isEnrolled' | 'enrol' | 'verify'>;

/** The lock on the app's door. It opens for the code or the device's owner, and only an open lock can be changed. */
export class AccessLock {
  readonly isBiometricUsed = new BehaviorSubject(false);
  readonly #codes: Codes;
  readonly #attempts: Attempts;
  readonly #biometrics: Authenticator;
  readonly #secrets: SecretStore;
  #hasCode = false;
  #isOpen = false;
  #permit: Permit | undefined;
  /** Raised with each client: what was begun for a former one changes nothing. */
  #client = 0;

  constructor(codes: Codes, attempts: Attempts, biometrics: Authenticator, secrets: SecretStore) {
    this.#codes = codes;
    this.#attempts = attempts;
    this.#biometrics = biometrics;
    this.#secrets = secrets;
  }

  get hasCode(): boolean {
    return this.#hasCode;
  }

  /** The code was typed or set since the app started. */
  get isOpen(): boolean {
    return this.#isOpen;
  }

  get permit(): Permit | undefined {
    return this.#permit;
  }

  /** Takes the stored lock into use; false when there is none. */
  async restore(): Promise<boolean> {
    const client = this.#client;
    const [hasCode, isUsed] = await Promise.all([this.#codes.has(), this.#secrets.read(biometricIsUsedKey)]);
    if (client !== this.#client) return false;
    this.#hasCode = hasCode;
    this.isBiometricUsed.next(isUsed?.toLowerCase() === 'true');
    return hasCode;
  }

  /** Forgets the lock in memory; the next client sets a new one. */
  reset(): void {
    this.#client++;
    this.#hasCode = false;
    this.#isOpen = false;
    this.#permit = undefined;
    this.isBiometricUsed.next(false);
  }

  /** What deletes the lock from the device; each step on its own, so that one failure leaves the others. */
  clearing(): readonly (() => Promise<void>)[] {
    return [
      () => this.#codes.clear(),
      () => this.#attempts.clear(),
      () => this.#secrets.remove(biometricCredentialKey),
      () => this.#secrets.write(biometricIsUsedKey, 'false'),
    ];
  }

  isPresentCode(code: string): Promise<boolean> {
    return this.#codes.matches(code);
  }

  /** Milliseconds until a code may be typed again, after too many wrong ones. */
  pauseLeft(): Promise<number> {
    return this.#attempts.pauseLeft();
  }

  open(code: string): Promise<boolean> {
    return this.#openWith(async () => {
      if ((await this.#attempts.pauseLeft()) > 0) return false;
      await this.#attempts.add();
      return this.#codes.matches(code);
    });
  }

  async openWithBiometrics(): Promise<boolean> {
    return this.isBiometricUsed.value && this.#openWith(() => this.#biometrics.verify());
  }

  /** Checks the present code and, when it is right, allows one change. */
  async confirm(code: string, purpose: Permit): Promise<boolean> {
    const isRight = await this.open(code);
    if (isRight) this.#permit = purpose;
    return isRight;
  }

  /** The change is done or given up: the next one needs a new confirmation. */
  endPermit(): void {
    this.#permit = undefined;
  }

  /** The first code of a client who just signed in, or a new one after a confirmation. */
  async setCode(code: string): Promise<void> {
    const isFirst = !this.#hasCode;
    if (!isFirst && this.#permit !== 'change-pin-code') throw new NotConfirmedFailure();
    const client = this.#client;
    await this.#codes.set(code, () => client === this.#client);
    this.#checkStill(client);
    this.#hasCode = true;
    this.#isOpen = true;
    // Whoever just set the first code is asked about touch or face next.
    this.#permit = isFirst ? 'set-biometrics' : undefined;
  }

  canUseBiometrics(): Promise<boolean> {
    return this.#biometrics.isAvailable();
  }

  /** Touch or face was switched on, and the device can still ask for it. */
  async canOpenWithBiometrics(): Promise<boolean> {
    return this.isBiometricUsed.value && (await this.#biometrics.isEnrolled());
  }

  /** Switches opening by touch or face; false when the device's own question was refused. */
  async setBiometricUsed(isWanted: boolean): Promise<boolean> {
    if (this.#permit !== 'set-biometrics') throw new NotConfirmedFailure();
    const client = this.#client;
    const credential = isWanted ? await this.#biometrics.enrol() : undefined;
    this.#checkStill(client);
    // The code alone switches them off: the device may have lost what it would ask for.
    if (isWanted && credential === undefined) return false;
    // Asked for at once: a sign-out clears both or comes before both.
    await Promise.all([
      credential ? this.#secrets.write(biometricCredentialKey, credential) : this.#secrets.remove(biometricCredentialKey),
      this.#secrets.write(biometricIsUsedKey, String(isWanted)),
    ]);
    this.#checkStill(client);
    this.#permit = undefined;
    this.isBiometricUsed.next(isWanted);
    return true;
  }

  async #openWith(ask: () => Promise<boolean>): Promise<boolean> {
    const client = this.#client;
    const isRight = await ask();
    this.#checkStill(client);
    if (!isRight) return false;
    this.#isOpen = true;
    await this.#attempts.clear();
    return true;
  }

  #checkStill(client: number): void {
    if (client !== this.#client) throw new SessionEndedFailure();
  }
}
