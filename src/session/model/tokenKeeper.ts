import { isUnanswered } from '../../backend/http/callOutcome';
import { RefreshTokenException } from '../../backend/http/failures';
import { storedSession } from '../../backend/storage/storedEntries';
import { dedupe } from '../../core/async/dedupe';
import { delay } from '../../core/async/delay';
import { exponential, retry } from '../../core/async/retry';
import type { Logger } from '../../core/log/logger';
import { biometricIsUsedKey } from './accessLock';
import { type SealKey, seal, unseal } from './sealed';
import type { SecretStore } from './secretStore';
import type { SessionRequests } from './sessionRequests';
import type { SessionTabs } from './sessionTabs';
import { type DeviceToken, isExpired, readTokenPair, type TokenPair } from './tokens';

export const tokensKey = storedSession.key;

type Requests = Pick<SessionRequests, 'signInDevice' | 'refresh'>;
type Tabs = Pick<SessionTabs, 'exclusively' | 'post'>;

/** Why the tokens are no longer valid. */
export type TokenLoss = 'refused' | 'endedElsewhere';

const tag = 'AuthService';
/** Milliseconds for which the first refresh may hold up the next requests. */
const longestLead = 100;

function* retryDelays(): Generator<number, never> {
  yield 0;
  return yield* exponential(1_000, 15_000);
}

/** Holds the tokens. Every sign-in and sign-out increments the session number; results for an older number are dropped. */
export class TokenKeeper {
  readonly #requests: Requests;
  readonly #store: SecretStore;
  readonly #tabs: Tabs;
  readonly #log: Logger;
  readonly #onLost: (loss: TokenLoss) => void;

  #session = 0;
  #pair: TokenPair | undefined;
  #device: DeviceToken | undefined;
  /** Encrypts the stored tokens. As long as it is unknown, they are only in memory. */
  #key: SealKey | undefined;
  /** Tokens that were refused during `freeze`. */
  #refused: Set<string> | undefined;

  constructor(requests: Requests, store: SecretStore, tabs: Tabs, log: Logger, onLost: (loss: TokenLoss) => void) {
    this.#requests = requests;
    this.#store = store;
    this.#tabs = tabs;
    this.#log = log;
    this.#onLost = onLost;
  }

  get session(): number {
    return this.#session;
  }

  get pair(): TokenPair | undefined {
    return this.#pair;
  }

  /** Starts a new session. */
  hold(pair: TokenPair): void {
    this.drop();
    this.#pair = pair;
  }

  drop(): void {
    this.#session++;
    this.#pair = undefined;
    this.#device = undefined;
    this.#key = undefined;
  }

  /** Stores the tokens now and after every refresh, so that only `key` can read them. */
  async store(key: SealKey): Promise<void> {
    const session = this.#session;
    let stored: TokenPair | undefined;
    // They may be refreshed during the write.
    while (this.#pair && stored !== this.#pair && session === this.#session) {
      stored = this.#pair;
      await this.#write(stored, key);
    }
    if (stored && session === this.#session) this.#key = key;
  }

  /** `outdated`: earlier versions stored tokens that anybody could read without the access code. */
  async findStored(): Promise<'none' | 'outdated' | 'sealed'> {
    const text = await this.#store.read(tokensKey);
    if (!text) return 'none';
    return text.startsWith('{') ? 'outdated' : 'sealed';
  }

  /**
   * Holds the stored tokens; false if there are none for this key. The first request refreshes them, and with them the user's
   * permissions. While the stored token is valid, the next ones need not wait for the response.
   */
  async open(key: SealKey): Promise<boolean> {
    const session = this.#session;
    const pair = await this.#readStored(key);
    if (!pair || session !== this.#session) return false;
    this.hold(pair);
    this.#key = key;
    const sent = new Promise<void>((onSent) => {
      // A failure ends the session, or is reported to the next caller.
      this.#refresh(this.#session, onSent).then(onSent, () => onSent());
    });
    // Another tab may be refreshing them.
    await Promise.race([sent, delay(longestLead)]);
    return true;
  }

  async #readStored(key: SealKey): Promise<TokenPair | undefined> {
    const text = await this.#store.read(tokensKey);
    const unsealed = text && (await unseal(text, key));
    if (!unsealed) return undefined;
    try {
      return readTokenPair(JSON.parse(unsealed));
    } catch (error) {
      this.#log.exception('The stored tokens cannot be read', error, tag);
      return undefined;
    }
  }

  async userToken(): Promise<string | undefined> {
    const session = this.#session;
    if (!this.#pair) {
      this.#log.info('The user must be authorized to use this access token.', tag);
      return undefined;
    }
    if (isExpired(this.#pair)) await this.#refresh(session);
    // A different user may have signed in meanwhile.
    return session === this.#session ? this.#pair?.accessToken : undefined;
  }

  async deviceToken(): Promise<string> {
    const userToken = this.#pair && (await this.userToken());
    if (userToken) return userToken;
    if (!this.#device || isExpired(this.#device)) await this.#signInDevice(this.#session);
    // If the request was dropped because the session changed, the new session's token works as well.
    return this.#device?.accessToken ?? this.deviceToken();
  }

  /** Marks a refused token as expired, unless it was replaced meanwhile. The next request refreshes it. */
  expire(token: string): void {
    if (this.#refused) return void this.#refused.add(token);
    const accessTokenExpiry = new Date(0);
    if (this.#pair?.accessToken === token) this.#pair = { ...this.#pair, accessTokenExpiry };
    if (this.#device?.accessToken === token) this.#device = { ...this.#device, accessTokenExpiry };
  }

  /** Keeps refused tokens in use until the returned function is called, but none longer than it is valid. */
  freeze(): () => void {
    const refused = new Set<string>();
    this.#refused = refused;
    return () => {
      this.#refused = undefined;
      for (const token of refused) this.expire(token);
    };
  }

  // Callers of the same session share one request.
  readonly #refresh = dedupe(
    (session: number, onSent?: () => void) => this.#tabs.exclusively('qrv-session', () => this.#refreshAlone(session, onSent)),
    (session: number, _onSent?: () => void) => session,
  );
  readonly #signInDevice = dedupe(
    async (session: number): Promise<void> => {
      const token = await this.#requests.signInDevice();
      if (session === this.#session) this.#device = token;
    },
    (session) => session,
  );

  /** The current tokens; undefined if another tab has ended the session or started a new one. */
  async readPresent(): Promise<TokenPair | undefined> {
    const session = this.#session;
    const present = this.#key && (await this.#readStored(this.#key));
    const isKnown = !this.#key || present !== undefined || (await this.#isErased());
    if (session !== this.#session || !this.#pair) return undefined;
    if (isKnown) return present ?? this.#pair;
    this.#onLost('endedElsewhere');
    return undefined;
  }

  /** The phone has deleted the app's data, perhaps to save space. Every sign-out leaves this entry behind. */
  async #isErased(): Promise<boolean> {
    return (await this.#store.read(biometricIsUsedKey)) === undefined;
  }

  async #refreshAlone(session: number, onSent?: () => void): Promise<void> {
    const present = await this.readPresent();
    if (session !== this.#session || !present) {
      this.#log.info('Attempt to refresh user access token with null data or unauthorized.', tag);
      return;
    }
    // Another tab may already have used this refresh token.
    if (present.refreshToken !== this.#pair?.refreshToken) {
      this.#pair = present;
      if (!isExpired(present)) return;
    }
    let fresh: TokenPair | undefined;
    let refusal: unknown;
    try {
      const refreshing = retry((resends) => this.#requests.refresh(present, resends), {
        delays: retryDelays(),
        // After a lost response, the broker accepts the same refresh token again.
        until: (error) => session !== this.#session || !isUnanswered(error),
      });
      onSent?.();
      fresh = await refreshing;
    } catch (error) {
      // Only a refusal ends the session; all other errors may be transient.
      if (session !== this.#session || !(error instanceof RefreshTokenException)) throw error;
      refusal = error;
    }
    // Another tab may have refreshed them too, if one of them was suspended or the network is slow. The broker accepts only the newest
    // tokens, and refuses to refresh old ones once those are in use.
    const latest = await this.readPresent();
    if (session !== this.#session || !latest) return;
    const isNewest = fresh !== undefined && fresh.refreshTokenExpiry > latest.refreshTokenExpiry;
    if (latest.refreshToken !== present.refreshToken && !isNewest) {
      this.#pair = latest;
      return;
    }
    if (!fresh) {
      this.#log.exception('Token refresh error', refusal, tag);
      this.#onLost('refused');
      throw refusal;
    }
    // Stored before their first use: that ends the previous refresh token.
    if (this.#key) await this.#write(fresh, this.#key);
    if (session !== this.#session) return;
    this.#pair = fresh;
    this.#tabs.post({ type: 'tokens' });
  }

  async #write({ accessToken, accessTokenExpiry, refreshToken, refreshTokenExpiry }: TokenPair, key: SealKey): Promise<void> {
    const session = this.#session;
    const text = await seal(JSON.stringify({ accessToken, accessTokenExpiry, refreshToken, refreshTokenExpiry }), key);
    // A sign-out meanwhile has already deleted the stored ones.
    if (session === this.#session) await this.#store.write(tokensKey, text);
  }
}
