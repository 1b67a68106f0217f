import { RefreshTokenException } from '../../backend/http/failures';
import { dedupe } from '../../core/async/dedupe';
import type { Logger } from '../../core/log/logger';
import type { SecretStore } from './secretStore';
import type { SessionRequests } from './sessionRequests';
import type { SessionTabs } from './sessionTabs';
import { type DeviceToken, isExpired, ownerOf, readTokenPair, type TokenPair } from './tokens';

export const tokensKey = 'secureStorageTokensKey';

type Requests = Pick<SessionRequests, 'signInDevice' | 'refresh'>;
type Tabs = Pick<SessionTabs, 'exclusively' | 'tell'>;

/** Why the tokens are no longer valid. */
export type Loss = 'refused' | 'endedElsewhere';

const tag = 'AuthService';

/** Holds the tokens. Every sign-in and sign-out increments the session number; results for an older number are dropped. */
export class TokenKeeper {
  readonly #requests: Requests;
  readonly #store: SecretStore;
  readonly #tabs: Tabs;
  readonly #log: Logger;
  readonly #onLost: (loss: Loss) => void;

  #session = 0;
  #pair: TokenPair | undefined;
  #device: DeviceToken | undefined;
  #isStored = false;

  constructor(requests: Requests, store: SecretStore, tabs: Tabs, log: Logger, onLost: (loss: Loss) => void) {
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
    this.#isStored = false;
  }

  /** Stores the tokens now and after every refresh. */
  async store(): Promise<void> {
    const session = this.#session;
    let stored: TokenPair | undefined;
    // They may be refreshed during the write.
    while (this.#pair && stored !== this.#pair && session === this.#session) {
      stored = this.#pair;
      await this.#write(stored);
    }
    if (stored && session === this.#session) this.#isStored = true;
  }

  async readStored(): Promise<TokenPair | undefined> {
    const text = await this.#store.read(tokensKey);
    if (!text) return undefined;
    try {
      return readTokenPair(JSON.parse(text));
    } catch (error) {
      this.#log.exception('The stored tokens cannot be read', error, tag);
      return undefined;
    }
  }

  holdStored(pair: TokenPair): void {
    // Expired on purpose: the first request refreshes the user's permissions.
    this.hold({ ...pair, accessTokenExpiry: new Date(0) });
    this.#isStored = true;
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
    const accessTokenExpiry = new Date(0);
    if (this.#pair?.accessToken === token) this.#pair = { ...this.#pair, accessTokenExpiry };
    if (this.#device?.accessToken === token) this.#device = { ...this.#device, accessTokenExpiry };
  }

  // Callers of the same session share one request.
  readonly #refresh = dedupe(
    (session: number) => this.#tabs.exclusively(() => this.#refreshAlone(session)),
    (session) => session,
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
    const present = this.#isStored ? await this.readStored() : this.#pair;
    if (session !== this.#session || !this.#pair) return undefined;
    if (present && ownerOf(present) === ownerOf(this.#pair)) return present;
    this.#onLost('endedElsewhere');
    return undefined;
  }

  async #refreshAlone(session: number): Promise<void> {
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
    let fresh: TokenPair;
    try {
      fresh = await this.#requests.refresh(present);
    } catch (error) {
      // Only a refusal ends the session; all other errors may be transient.
      if (session === this.#session && error instanceof RefreshTokenException) {
        this.#log.exception('Token refresh error', error, tag);
        this.#onLost('refused');
      }
      throw error;
    }
    if (session !== this.#session) return;
    this.#pair = fresh;
    if (this.#isStored) await this.#replaceStored(fresh, session);
  }

  async #replaceStored(fresh: TokenPair, session: number): Promise<void> {
    // A sign-out in another tab clears the storage before this tab is notified.
    const isStillStored = (await this.#store.read(tokensKey)) !== undefined;
    if (session !== this.#session) return;
    if (!isStillStored) return this.#onLost('endedElsewhere');
    await this.#write(fresh);
    this.#tabs.tell({ type: 'tokens' });
  }

  #write({ accessToken, accessTokenExpiry, refreshToken, refreshTokenExpiry }: TokenPair): Promise<void> {
    return this.#store.write(tokensKey, JSON.stringify({ accessToken, accessTokenExpiry, refreshToken, refreshTokenExpiry }));
  }
}
