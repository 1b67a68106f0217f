import { BehaviorSubject, ReplaySubject } from 'rxjs';
import { HttpsException, NetworkUnavailableFailure, RequestCanceledException } from '../../backend/http/failures';
import type { TokenProvider } from '../../backend/http/tokenProvider';
import { delay } from '../../core/async/delay';
import { exponential, retry } from '../../core/async/retry';
import { unblockedTimeout } from '../../core/async/unblockedTimeout';
import type { AppException } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import type { SignOutHooks } from '../../core/signOutHooks';
import { type AccessLock, biometricIsUsedKey, type Permit } from './accessLock';
import { DeviceLink } from './deviceLink';
import { requestTokens } from './requestTokens';
import type { SecretStore } from './secretStore';
import { NotConfirmedFailure, SessionEndedFailure, TooManyCodesFailure } from './sessionFailures';
import type { SessionRequests } from './sessionRequests';
import type { SessionMessage, SessionTabs } from './sessionTabs';
import { TokenKeeper, type TokenLoss, tokensKey } from './tokenKeeper';
import { ownerOf } from './tokens';
import type { User } from './user';

/**
 * `unknown` until storage was read · `signedOut` · `locked`: tokens exist, but the access code is not typed or not set yet ·
 * `authorized`: the app is unlocked.
 */
export type SessionStatus = 'unknown' | 'signedOut' | 'locked' | 'authorized';

/** What guards decide by. */
export interface SessionFacts {
  readonly status: SessionStatus;
  readonly hasCode: boolean;
  /** The code was typed or set since the start. */
  readonly isUnlocked: boolean;
  readonly permit: Permit | undefined;
}

interface SignInOptions {
  readonly retries?: number;
  readonly signal?: AbortSignal;
}

interface Users {
  refresh(): Promise<User>;
  forget(): void;
}

export interface SessionParts {
  readonly requests: Pick<SessionRequests, 'signInDevice' | 'signIn' | 'refresh' | 'linkDevice' | 'unlinkDevice'>;
  readonly secrets: SecretStore;
  readonly lock: AccessLock;
  readonly tabs: Pick<SessionTabs, 'messages' | 'post' | 'exclusively'>;
  readonly users: () => Users;
  readonly signOutHooks: SignOutHooks;
  readonly log: Logger;
}

export const activeAccountKey = 'activeAccountIdKey';

/** Where a session ends: at the broker and on this device, on this device only, or in this tab only. */
type Extent = 'everywhere' | 'device' | 'tab';

const tag = 'AuthService';
/** Milliseconds to read the stored session before the app continues without it. */
const readLimit = 2_000;
/** Milliseconds. Other tabs may block the storage, and phones cut the connection to it. */
const readDelays = [300, 1_000, 3_000];
/** Milliseconds for which the user's record may delay the unlocked app. */
const userTimeout = 1_500;

/** Owns the session: who is signed in, the tokens and the app lock. */
export class AuthService implements TokenProvider {
  readonly status = new BehaviorSubject<SessionStatus>('unknown');
  /** Whether the user's tokens can be used: from the sign-in or the right access code on. */
  readonly hasTokens$ = new BehaviorSubject(false);
  /** Emits when a session ended without the user's request. Replayed, because that may be found before the app shows messages. */
  readonly forcedSignOuts = new ReplaySubject<AppException>(1);
  /** Whether the broker sends this user's push messages to this device. */
  readonly isDeviceLinked$: BehaviorSubject<boolean>;
  readonly lock: AccessLock;
  /** Resolves when the stored session was read. Guards have to wait for it. */
  readonly ready: Promise<void>;

  /** The user has signed in with their password since the app was last unlocked: a different user may have used it before. */
  #isNewSession = false;
  readonly #parts: SessionParts;
  readonly #tokens: TokenKeeper;
  readonly #device: DeviceLink;
  #userId: string | undefined;
  #signOut: Promise<void> | undefined;

  constructor(parts: SessionParts) {
    this.#parts = parts;
    this.lock = parts.lock;
    this.#device = new DeviceLink(parts.requests, parts.log);
    this.isDeviceLinked$ = this.#device.isLinked$;
    this.#tokens = new TokenKeeper(parts.requests, parts.secrets, parts.tabs, parts.log, (loss) => void this.#onLost(loss));
    parts.tabs.messages.subscribe((message) => void this.#onMessage(message));
    parts.lock.tooManyCodes.subscribe(() => void this.#end('everywhere', new TooManyCodesFailure()));
    this.ready = this.#restore();
  }

  get facts(): SessionFacts {
    const { hasCode, isOpen, permit } = this.lock;
    return { status: this.status.value, hasCode, isUnlocked: isOpen, permit };
  }

  /** Known once the app is open. */
  get userId(): string | undefined {
    return this.#userId;
  }

  get isNewSession(): boolean {
    return this.#isNewSession;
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

  /**
   * `retries`: a user who has just registered may be unknown for a moment. `signal`: aborted when the user leaves the form, so that the
   * response does not take them away from what they do next.
   */
  async signIn(login: string, password: string, { retries = 0, signal }: SignInOptions = {}): Promise<void> {
    await this.#signOut;
    const session = this.#tokens.session;
    const pair = await requestTokens(this.#parts.requests, login, password, retries);
    if (session !== this.#tokens.session) throw new SessionEndedFailure();
    if (signal?.aborted) throw new RequestCanceledException();
    this.#tokens.hold(pair);
    this.#isNewSession = true;
    this.lock.reset();
    // A lock left by the previous session must not affect this one.
    await this.#clearSecrets();
    // Other tabs must not continue the previous session: the next access code belongs to this one.
    this.#parts.tabs.post({ type: 'signed-out', isLost: false });
    this.hasTokens$.next(true);
    this.status.next('locked');
  }

  /** Unlocks the app by access code; false if it is wrong. */
  async unlock(code: string): Promise<boolean> {
    await this.ready;
    return (await this.lock.open(code)) && this.#openUnlocked();
  }

  /** Unlocks the app by biometrics; false if it was refused. */
  async unlockWithBiometrics(): Promise<boolean> {
    await this.ready;
    return (await this.lock.openWithBiometrics()) && this.#openUnlocked();
  }

  /** Opens the app, after the code was typed or set. */
  async open(): Promise<void> {
    if (!this.lock.isOpen) throw this.#tokens.pair || this.lock.hasCode ? new NotConfirmedFailure() : new SessionEndedFailure();
    const session = this.#tokens.session;
    // In another tab a different user may have signed in; then the typed code is theirs.
    const pair = await this.#tokens.readPresent();
    if (!pair) throw new SessionEndedFailure();
    const isOver = (): boolean => session !== this.#tokens.session;
    const user = await this.#loadUser(isOver);
    if (isOver()) throw new SessionEndedFailure();
    const userId = user?.id ?? ownerOf(pair);
    this.#userId = userId;
    this.status.next('authorized');
    if (userId !== undefined) this.#parts.tabs.post({ type: 'signed-in', userId });
    void this.#device.link(() => !isOver());
  }

  /**
   * Resolves with undefined if the user's record is late or cannot be loaded: accounts and trades work without it. It is
   * loaded in the background then. Rejects only without a network, where nothing works.
   */
  async #loadUser(isOver: () => boolean): Promise<User | undefined> {
    const { users, log } = this.#parts;
    const refresh = (): Promise<User> => users().refresh();
    try {
      const user = await Promise.race([refresh(), delay(userTimeout)]);
      if (user) return user;
    } catch (error) {
      if (error instanceof NetworkUnavailableFailure) throw error;
      log.exception('The app opens without the record of its user', error, tag);
    }
    // A request that is still running is shared.
    retry(refresh, { delays: exponential(2_000, 60_000), until: isOver }).catch(() => undefined);
    return undefined;
  }

  /** Sets the access code. From then on the session survives a reload. */
  async setCode(code: string): Promise<void> {
    const isFirst = !this.lock.hasCode;
    await this.lock.setCode(code);
    if (!isFirst || !this.lock.key) return;
    const session = this.#tokens.session;
    await this.#tokens.store(this.lock.key);
    if (session !== this.#tokens.session) throw new SessionEndedFailure();
  }

  /** Ends the session on this device and in all tabs. Never rejects, and a failing step does not skip the others. */
  signOut(): Promise<void> {
    return this.#end('everywhere');
  }

  /**
   * Runs a change with which the broker ends all sessions of the user. If its response is lost, only a repetition with the same
   * token brings it, so the token is not refreshed meanwhile.
   */
  async endBy(change: () => Promise<void>): Promise<void> {
    const attempt = async (): Promise<void> => {
      await this.userToken();
      const release = this.#tokens.freeze();
      await change().finally(release);
    };
    await attempt().catch((error: unknown) => {
      // The token was refused at once, and can be refreshed now.
      if (error instanceof HttpsException && error.status === 401) return attempt();
      throw error;
    });
    await this.#end('device');
  }

  /** `reason`: why the session ends, unless the user wanted it. */
  #end(extent: Extent, reason?: AppException): Promise<void> {
    this.#signOut ??= this.#endNow(extent, reason).finally(() => {
      this.#signOut = undefined;
    });
    return this.#signOut;
  }

  async #endNow(extent: Extent, reason: AppException | undefined): Promise<void> {
    const { tabs, users, signOutHooks } = this.#parts;
    this.isDeviceLinked$.next(false);
    if (extent === 'everywhere' && this.#tokens.pair) await this.#step(() => this.#device.unlink());
    this.#tokens.drop();
    this.hasTokens$.next(false);
    this.lock.reset();
    this.#userId = undefined;
    const isCleared = extent === 'tab' ? this.#parts.secrets.forget() : this.#clearSecrets();
    await this.#step(() => users().forget());
    await this.#step(() => this.status.next('signedOut'));
    await signOutHooks.run((error) => this.#parts.log.exception('Got an error during onSignedOut call', error, tag));
    await isCleared;
    if (extent !== 'tab') await this.#step(() => tabs.post({ type: 'signed-out', isLost: reason !== undefined }));
    if (reason) this.forcedSignOuts.next(reason);
  }

  async #step(run: () => unknown): Promise<void> {
    try {
      await run();
    } catch (error) {
      this.#parts.log.exception('Sign out error', error, tag);
    }
  }

  async #clearSecrets(): Promise<void> {
    const { secrets, lock } = this.#parts;
    const steps = [() => secrets.remove(tokensKey), ...lock.clearing(), () => secrets.remove(activeAccountKey)];
    await Promise.all(steps.map((step) => this.#step(step)));
  }

  async #openUnlocked(): Promise<true> {
    this.#isNewSession = false;
    // After a failed attempt to open the app they are held already.
    if (!this.#tokens.pair) await this.#takeTokens();
    await this.open();
    return true;
  }

  async #takeTokens(): Promise<void> {
    if (!this.lock.key || !(await this.#tokens.open(this.lock.key))) {
      await this.#onLost('endedElsewhere');
      throw new SessionEndedFailure();
    }
    this.hasTokens$.next(true);
  }

  /** Tokens without an access code belong to an unfinished sign-in: anybody could set the code, so they are dropped. */
  async #restore(): Promise<void> {
    const restoring = this.#takeStored();
    const isLate = await Promise.race([restoring, unblockedTimeout(readLimit).then(() => true)]);
    if (!isLate || this.status.value !== 'unknown') return;
    this.#parts.log.info('Local auth token load timeout', tag);
    this.status.next('signedOut');
  }

  async #takeStored(): Promise<void> {
    const { lock, log, secrets } = this.#parts;
    const session = this.#tokens.session;
    let isLost = false;
    try {
      const read = () => Promise.all([this.#tokens.findStored(), lock.restore()]);
      const [stored, hasCode] = await retry(read, { delays: readDelays, until: () => session !== this.#tokens.session });
      if (session !== this.#tokens.session) return;
      if (stored === 'sealed' && hasCode) {
        // As in the last session; `open` checks it again.
        this.isDeviceLinked$.next(true);
        this.status.next('locked');
        return;
      }
      isLost = stored !== 'none';
      // A tab in which the session is open goes on without them, as after the phone has deleted the app's data.
      if (isLost) for (const key of [biometricIsUsedKey, tokensKey]) await secrets.remove(key);
    } catch (error) {
      log.exception('The stored session cannot be read', error, tag);
    }
    if (session !== this.#tokens.session) return;
    lock.reset();
    this.status.next('signedOut');
    if (isLost) this.forcedSignOuts.next(new SessionEndedFailure());
  }

  async #onLost(loss: TokenLoss): Promise<void> {
    if (loss === 'refused') return this.#end('device', new SessionEndedFailure());
    await this.#end('tab');
    await this.#restore();
  }

  async #onMessage(message: SessionMessage): Promise<void> {
    await this.ready;
    if (message.type === 'tokens') return;
    if (message.type === 'signed-in' && (this.#holdsNothing || message.userId === this.#presentUser)) return;
    if (this.status.value !== 'signedOut') {
      await this.#end('tab', message.type === 'signed-out' && message.isLost ? new SessionEndedFailure() : undefined);
    }
    if (message.type === 'signed-in') await this.#restore();
  }

  /** The access code has not been typed yet, and decides whose session it opens. */
  get #holdsNothing(): boolean {
    return this.status.value === 'locked' && !this.#tokens.pair;
  }

  get #presentUser(): string | undefined {
    return this.#userId ?? (this.lock.hasCode && this.#tokens.pair ? ownerOf(this.#tokens.pair) : undefined);
  }
}
