import { createHmac, randomBytes, randomUUID } from 'node:crypto';
import type { Clock } from '../clock';
import { isoTime } from '../isoTime';
import type { CheckToken } from '../tokens';
import type { Session } from './state';
import type { Store } from './store';

const minute = 60_000;
const deviceLife = 60 * minute;
const accessLife = 5 * minute;
const refreshLife = 30 * 24 * 60 * minute;
/** A used refresh token still works for this long, for clients that lost the response. */
const grace = 30_000;

interface TokenPair {
  readonly accessToken: string;
  readonly accessTokenExpiry: string;
  readonly refreshToken: string;
  readonly refreshTokenExpiry: string;
}

/** Access and refresh tokens of devices and signed-in clients. */
export class Sessions {
  readonly #store: Store;
  readonly #clock: Clock;
  readonly #secret = randomBytes(32);

  constructor(store: Store, clock: Clock) {
    this.#store = store;
    this.#clock = clock;
  }

  device(serialNumber: string): { accessToken: string; accessTokenExpiry: string } {
    const expires = this.#clock.now() + deviceLife;
    const accessToken = this.#sign(expires, { sub: serialNumber, role: 'device' });
    const tokens = this.#store.state.deviceTokens;
    for (const [token, end] of Object.entries(tokens)) if (end <= this.#clock.now()) delete tokens[token];
    tokens[accessToken] = expires;
    return { accessToken, accessTokenExpiry: isoTime(expires) };
  }

  signIn(clientId: string): TokenPair {
    const now = this.#clock.now();
    this.#store.state.sessions = this.#store.state.sessions.filter((each) => each.refresh.some(({ expires }) => expires > now));
    const session: Session = { id: randomUUID(), clientId, access: {}, refresh: [] };
    this.#store.state.sessions.push(session);
    return this.#pair(session);
  }

  /** Returns a new token pair, or undefined for an unknown, used or expired refresh token. */
  refresh(refreshToken: string): TokenPair | undefined {
    const now = this.#clock.now();
    for (const session of this.#store.state.sessions) {
      const found = session.refresh.find((each) => each.token === refreshToken);
      if (!found) continue;
      if (found.expires <= now || (found.usedAt !== undefined && found.usedAt + grace <= now)) return undefined;
      found.usedAt ??= now;
      return this.#pair(session);
    }
    return undefined;
  }

  readonly check: CheckToken = (token) => {
    if (!token) return undefined;
    const now = this.#clock.now();
    if ((this.#store.state.deviceTokens[token] ?? 0) > now) return { kind: 'device' };
    const session = this.#store.state.sessions.find((each) => (each.access[token] ?? 0) > now);
    return session && { kind: 'client', clientId: session.clientId };
  };

  /** Ends all sessions of a client except the one that owns the token. */
  endOthers(clientId: string, token?: string): void {
    this.#store.state.sessions = this.#store.state.sessions.filter(
      (each) => each.clientId !== clientId || (token !== undefined && token in each.access),
    );
  }

  /** Expires the access tokens of one client or of all, on request also the refresh tokens. */
  expire(clientId: string | undefined, withRefresh: boolean): void {
    for (const session of this.#store.state.sessions) {
      if (clientId !== undefined && session.clientId !== clientId) continue;
      session.access = {};
      if (withRefresh) session.refresh = [];
    }
    if (clientId === undefined) this.#store.state.deviceTokens = {};
  }

  #pair(session: Session): TokenPair {
    const now = this.#clock.now();
    const expires = now + accessLife;
    const accessToken = this.#sign(expires, { sub: session.clientId, role: 'client', caccountid: session.clientId });
    const refreshToken = `r-${randomUUID()}`;
    session.access = { ...Object.fromEntries(Object.entries(session.access).filter(([, end]) => end > now)), [accessToken]: expires };
    session.refresh = [
      ...session.refresh.filter((each) => each.expires > now && (each.usedAt === undefined || each.usedAt + grace > now)),
      { token: refreshToken, expires: now + refreshLife },
    ];
    return { accessToken, accessTokenExpiry: isoTime(expires), refreshToken, refreshTokenExpiry: isoTime(now + refreshLife) };
  }

  #sign(expires: number, claims: Record<string, string>): string {
    const part = (value: object): string => Buffer.from(JSON.stringify(value)).toString('base64url');
    const head = part({ alg: 'HS256', typ: 'JWT' });
    const body = part({
      exp: Math.floor(expires / 1000),
      aud: 'qrv',
      client_id: 'qrv-mobile',
      ...claims,
      scope: 'mobile',
      jti: randomUUID(),
    });
    const signature = createHmac('sha256', this.#secret).update(`${head}.${body}`).digest('base64url');
    return `${head}.${body}.${signature}`;
  }
}

export function bearerToken(header: string | undefined): string | undefined {
  return header?.match(/^Bearer (.+)$/i)?.[1];
}
