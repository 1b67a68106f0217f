import { BehaviorSubject } from 'rxjs';
import type { Logger } from '../app/core/logging/logger';
import { WrongPasswordException } from '../backend/areaFailures';
import type { TokenProvider } from '../backend/tokenProvider';
import type { User } from '../profile/user';
import { type Biometrics, biometricCredentialKey } from './accessCode/biometrics';
import type { CodeStore } from './accessCode/codeStore';
import { NotConfirmedFailure, SessionEndedFailure } from './failures';
import type { SecretStore } from './secretStore';
import type { SessionRequests } from './sessionRequests';
import type { SessionMessage, SessionTabs } from './sessionTabs';
import { type Loss, TokenKeeper, tokensKey } from './tokenKeeper';
import { ownerOf, type TokenPair } from './tokens';

/**
 * `unknown` until the device's store was read · `signedOut` · `locked`: tokens are there, the access code is not typed or
 * not set yet · `authorized`: the app is open and its user loaded.
 */
export type SessionStatus = 'unknown' | 'signedOut' | 'locked' | 'authorized';

/** What the access code was confirmed for, once. */
export type Permit = 'change-pin-code' | 'set-biometrics';

/** All that decides which pages may open. */
export interface SessionFacts {
  readonly status: SessionStatus;
  readonly hasCode: boolean;
  /** The code was typed or set since the app started. */
  readonly isUnlocked: boolean;
  readonly permit: Permit | undefined;
}

interface Users {
  /** Asks early for the user that `refresh` will give. */
  prepare(): void;
  refresh(): Promise<User>;
  forget(): void;
}

export interface SessionParts {
  readonly requests: Pick<SessionRequests, 'signInDevice' | 'signIn' | 'refresh' | 'linkDevice' | 'unlinkDevice'>;
  readonly secrets: SecretStore;
  readonly codes: Pick<CodeStore, 'has' | 'matches' | 'set' | 'clear'>;
  readonly biometrics: Pick<Biometrics, 'isAvailable' | 'isEnrolled' | 'enrol' | 'verify'>;
  readonly tabs: Pick<SessionTabs, 'messages' | 'tell' | 'exclusively'>;
  readonly users: () => Users;
  readonly log: Logger;
}

export const biometricIsUsedKey = 'secureStorageBiometricIsUsedKey';
export const activeAccountKey = 'activeAccountIdKey';

const tag = 'AuthService';
/** A broker that does not answer must not keep anybody signed in. */
const unlinkLimit = 5_000;
const readLimit = 2_000;

const pause = (milliseconds: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Who is signed in, and whether the app is open: the only owner of tokens, access code and permits. */
export class AuthService implements TokenProvider {
  readonly status = new BehaviorSubject<SessionStatus>('unknown');
  readonly isBiometricUsed = new BehaviorSubject(false);
  /** Done when the device's store was read: before that nobody can say which page may open. */
  readonly ready: Promise<void>;

  readonly #parts: SessionParts;
  readonly #tokens: TokenKeeper;
  readonly #signedOutHooks: (() => unknown)[] = [];
  #hasCode = false;
  #isUnlocked = false;
  #permit: Permit | undefined;
  #userId: string | undefined;
  #signOut: Promise<void> | undefined;

  constructor(parts: SessionParts) {
    this.#parts = parts;
    this.#tokens = new TokenKeeper(parts.requests, parts.secrets, parts.tabs, parts.log, (loss) => this.#onLost(loss));
    parts.tabs.messages.subscribe((message) => void this.#onMessage(message));
    this.ready = this.#restore();
  }

  get facts(): SessionFacts {
    return { status: this.status.value, hasCode: this.#hasCode, isUnlocked: this.#isUnlocked, permit: this.#permit };
  }

  async userToken(): Promise<string | undefined> {
    await this.ready;
    return this.#tokens.userToken();
  }

  async deviceToken(): Promise<string> {
    await this.ready;
    return this.#tokens.deviceToken();
  }

  expire(token: string): void {
    this.#tokens.expire(token);
  }

  /** Runs at each end of a session, whatever ended it; for everything that knows something of the client. */
  onSignedOut(hook: () => unknown): void {
    this.#signedOutHooks.push(hook);
  }

  /** `repeats`: right after a registration the broker may not know the client yet. */
  async signIn(login: string, password: string, { repeats = 0 } = {}): Promise<void> {
    await this.#signOut;
    const session = this.#tokens.session;
    const pair = await this.#requestPair(login, password, repeats);
    if (session !== this.#tokens.session) throw new SessionEndedFailure();
    this.#tokens.hold(pair);
    // What a former session left behind must not lock out this one.
    await this.#clearSecrets();
    this.#lock({ hasCode: false });
  }

  /** Uses the time in which the code is typed: then the home page has nothing to wait for. */
  prepare(): void {
    if (this.status.value === 'locked') this.#parts.users().prepare();
  }

  /** Opens the app with the access code; false when it is wrong. */
  async unlock(code: string): Promise<boolean> {
    if (!(await this.#matches(code))) return false;
    await this.open();
    return true;
  }

  /** Opens the app by touch or face; false when that was refused. */
  async unlockWithBiometrics(): Promise<boolean> {
    const session = this.#tokens.session;
    if (!this.isBiometricUsed.value || !(await this.#parts.biometrics.verify())) return false;
    if (session !== this.#tokens.session) throw new SessionEndedFailure();
    this.#isUnlocked = true;
    await this.open();
    return true;
  }

  /** Loads the user and opens the app, once the code was typed or set. */
  async open(): Promise<void> {
    if (!this.#isUnlocked) throw new NotConfirmedFailure();
    const session = this.#tokens.session;
    const user = await this.#parts.users().refresh();
    if (session !== this.#tokens.session) throw new SessionEndedFailure();
    this.#userId = user.id;
    this.status.next('authorized');
    this.#parts.tabs.tell({ type: 'signed-in', userId: user.id });
    this.#parts.requests.linkDevice().catch((error: unknown) => this.#parts.log.exception('Pushes are not linked', error, tag));
  }

  /** Checks the present code and, when it is right, allows one change. */
  async confirm(code: string, purpose: Permit): Promise<boolean> {
    if (!(await this.#matches(code))) return false;
    this.#permit = purpose;
    return true;
  }

  /** The change is done or given up: the next one needs a new confirmation. */
  endPermit(): void {
    this.#permit = undefined;
  }

  isPresentCode(code: string): Promise<boolean> {
    return this.#parts.codes.matches(code);
  }

  /** Sets the first code of a session, or a new one after a confirmation. */
  async setCode(code: string): Promise<void> {
    const mayChange = (): boolean => this.#permit === 'change-pin-code' && this.status.value === 'authorized';
    const maySet = (): boolean => this.status.value === 'locked' && (!this.#hasCode || this.#isUnlocked);
    if (!mayChange() && !maySet()) throw new NotConfirmedFailure();
    const session = this.#tokens.session;
    await this.#parts.codes.set(code, () => session === this.#tokens.session);
    if (session !== this.#tokens.session) throw new SessionEndedFailure();
    this.#hasCode = true;
    this.#isUnlocked = true;
    this.#permit = undefined;
    await this.#tokens.store();
  }

  canUseBiometrics(): Promise<boolean> {
    return this.#parts.biometrics.isAvailable();
  }

  /** Touch or face was switched on, and the device can still ask for it. */
  async canUnlockWithBiometrics(): Promise<boolean> {
    return this.isBiometricUsed.value && (await this.#parts.biometrics.isEnrolled());
  }

  /** Switches unlocking by touch or face; false when the device's own question was refused. */
  async setBiometricUsed(isWanted: boolean): Promise<boolean> {
    if (this.#permit !== 'set-biometrics' && !(this.status.value === 'locked' && this.#isUnlocked)) throw new NotConfirmedFailure();
    const session = this.#tokens.session;
    const { biometrics, secrets } = this.#parts;
    const credential = isWanted ? await biometrics.enrol() : undefined;
    const isAgreed = isWanted ? credential !== undefined : !(await this.canUnlockWithBiometrics()) || (await biometrics.verify());
    if (!isAgreed) return false;
    if (session !== this.#tokens.session) throw new SessionEndedFailure();
    if (credential) await secrets.write(biometricCredentialKey, credential);
    await secrets.write(biometricIsUsedKey, String(isWanted));
    if (!isWanted) await secrets.remove(biometricCredentialKey);
    this.isBiometricUsed.next(isWanted);
    return true;
  }

  /** Ends the session on this device and in all tabs. Never fails: every step runs, whatever became of the others. */
  signOut(): Promise<void> {
    return this.#end('everywhere');
  }

  #end(extent: 'everywhere' | 'refused' | 'here'): Promise<void> {
    this.#signOut ??= this.#endNow(extent).finally(() => {
      this.#signOut = undefined;
    });
    return this.#signOut;
  }

  async #endNow(extent: 'everywhere' | 'refused' | 'here'): Promise<void> {
    const { requests, tabs, users } = this.#parts;
    if (extent === 'everywhere' && this.#tokens.pair) {
      await this.#step(() => Promise.race([requests.unlinkDevice(), pause(unlinkLimit)]));
    }
    this.#tokens.drop();
    this.#hasCode = false;
    this.#isUnlocked = false;
    this.#permit = undefined;
    this.#userId = undefined;
    this.isBiometricUsed.next(false);
    const isCleared = extent === 'here' ? undefined : this.#clearSecrets();
    await this.#step(() => users().forget());
    await this.#step(() => this.status.next('signedOut'));
    for (const hook of this.#signedOutHooks) await this.#step(hook);
    await isCleared;
    if (extent !== 'here') await this.#step(() => tabs.tell({ type: 'signed-out' }));
  }

  async #step(run: () => unknown): Promise<void> {
    try {
      await run();
    } catch (error) {
      this.#parts.log.exception('Sign out error', error, tag);
    }
  }

  async #clearSecrets(): Promise<void> {
    const { secrets, codes } = this.#parts;
    await Promise.all([
      this.#step(() => secrets.remove(tokensKey)),
      this.#step(() => codes.clear()),
      this.#step(() => secrets.remove(biometricCredentialKey)),
      this.#step(() => secrets.remove(activeAccountKey)),
      this.#step(() => secrets.write(biometricIsUsedKey, 'false')),
    ]);
  }

  async #requestPair(login: string, password: string, repeats: number): Promise<TokenPair> {
    for (let attempt = 0; ; attempt++) {
      try {
        return await this.#parts.requests.signIn(login, password);
      } catch (error) {
        if (attempt >= repeats || !(error instanceof WrongPasswordException)) throw error;
        await pause(attempt * 1000);
      }
    }
  }

  async #matches(code: string): Promise<boolean> {
    await this.ready;
    const session = this.#tokens.session;
    const isRight = await this.#parts.codes.matches(code);
    if (session !== this.#tokens.session) throw new SessionEndedFailure();
    if (isRight) this.#isUnlocked = true;
    return isRight;
  }

  #lock({ hasCode }: { hasCode: boolean }): void {
    this.#hasCode = hasCode;
    this.#isUnlocked = false;
    this.status.next('locked');
  }

  /** Tokens without a code belong to a sign-in that was never finished: a stranger could set the code. */
  async #restore(): Promise<void> {
    const { secrets, codes, log } = this.#parts;
    const session = this.#tokens.session;
    const read = Promise.all([this.#tokens.readStored(), codes.has(), secrets.read(biometricIsUsedKey)]);
    try {
      const stored = await Promise.race([read, pause(readLimit)]);
      if (session !== this.#tokens.session) return;
      if (!stored) log.info('Local auth token load timeout', tag);
      const [pair, hasCode, isBiometricUsed] = stored ?? [];
      if (pair && hasCode) {
        this.#tokens.holdStored(pair);
        this.isBiometricUsed.next(isBiometricUsed?.toLowerCase() === 'true');
        this.#lock({ hasCode });
        return;
      }
    } catch (error) {
      log.exception('The stored session cannot be read', error, tag);
    }
    this.status.next('signedOut');
  }

  #onLost(loss: Loss): void {
    void this.#end(loss === 'refused' ? 'refused' : 'here');
  }

  async #onMessage(message: SessionMessage): Promise<void> {
    await this.ready;
    if (message.type === 'tokens') return;
    if (message.type === 'signed-in' && message.userId === this.#presentUser) return;
    if (this.status.value !== 'signedOut') await this.#end('here');
    if (message.type === 'signed-in') await this.#restore();
  }

  get #presentUser(): string | undefined {
    return this.#userId ?? (this.#hasCode && this.#tokens.pair ? ownerOf(this.#tokens.pair) : undefined);
  }
}
