import { createHmac, randomBytes, randomUUID } from 'node:crypto';
import type { Clock } from '../clock';
import { isoTime } from '../isoTime';
import type { CheckToken } from '../tokens';
import type { Device, Session } from './state';
import type { Store } from './store';

const minute = 60_000;
const deviceLife = 60 * minute;
const accessLife = 5 * minute;
const refreshLife = 30 * 24 * 60 * minute;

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

  signIn(clientId: string, serialNumber: string | undefined): TokenPair {
    const now = this.#clock.now();
    const isKnown = ({ access, refresh }: Session): boolean =>
      refresh.some(({ expires }) => expires > now) || Object.values(access).some((expires) => expires > now);
    this.#store.state.sessions = this.#store.state.sessions.filter(isKnown);
    const session: Session = { id: randomUUID(), clientId, serialNumber, access: {}, refresh: [], isNew: true };
    this.#store.state.sessions.push(session);
    return this.#pair(session);
  }

  /**
   * Returns a new token pair, or undefined for an unknown, used or expired refresh token. The response may be lost, so the used
   * token stays valid until a token of the new pair is used; used again, it replaces that pair.
   */
  refresh(refreshToken: string): TokenPair | undefined {
    const now = this.#clock.now();
    const session = this.#store.state.sessions.find(({ refresh }) => refresh.some(({ token }) => token === refreshToken));
    const used = session?.refresh.find(({ token, expires }) => token === refreshToken && expires > now);
    if (!session || !used) return undefined;
    if (session.unused !== undefined && used !== session.refresh.at(-1)) delete session.access[session.unused];
    session.refresh = [used];
    return this.#pair(session);
  }

  readonly check: CheckToken = (token) => {
    if (!token) return undefined;
    const now = this.#clock.now();
    if ((this.#store.state.deviceTokens[token] ?? 0) > now) return { kind: 'device' };
    const session = this.owner(token);
    if (!session || session.isEnded || (session.access[token] ?? 0) <= now) return undefined;
    if (session.unused === token) {
      session.unused = undefined;
      session.refresh = session.refresh.slice(-1);
      if (session.isNew) this.#replaceOthers(session);
    }
    return { kind: 'client', clientId: session.clientId };
  };

  /** The client whose session has ended, for calls that are repeated because their response was lost. */
  formerClient(token: string | undefined): string | undefined {
    const session = this.owner(token);
    return session?.isEnded ? session.clientId : undefined;
  }

  /** From then on, the device receives the pushes of the token's client, until the session ends. */
  link(device: Device, token: string | undefined): void {
    const session = this.owner(token);
    device.clientId = session?.clientId;
    device.sessionId = session?.id;
  }

  /** Ends the session that owns the token. */
  end(token: string | undefined): void {
    const session = this.owner(token);
    if (session) this.#end(session);
  }

  /** Ends all sessions of a client. */
  endAll(clientId: string): void {
    for (const session of this.#store.state.sessions) if (session.clientId === clientId) this.#end(session);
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

  /** The session of an access token, until the next refresh after its expiry. */
  owner(token: string | undefined): Session | undefined {
    return this.#store.state.sessions.find(({ access }) => token !== undefined && Object.hasOwn(access, token));
  }

  /**
   * Ends the other sessions of the same client on the same device: the app may have lost their tokens, or a thief may have them. Not
   * before the first use: a sign-in may be processed late, when the app has long repeated it.
   */
  #replaceOthers(session: Session): void {
    session.isNew = false;
    const { id, clientId, serialNumber } = session;
    if (serialNumber === undefined) return;
    for (const other of this.#store.state.sessions)
      if (other.id !== id && other.clientId === clientId && other.serialNumber === serialNumber) this.#end(other);
  }

  #end(session: Session): void {
    session.isEnded = true;
    session.refresh = [];
    for (const device of this.#store.state.devices) if (device.sessionId === session.id) device.clientId = undefined;
  }

  #pair(session: Session): TokenPair {
    const now = this.#clock.now();
    const expires = now + accessLife;
    const accessToken = this.#sign(expires, { sub: session.clientId, role: 'client', caccountid: session.clientId });
    const refreshToken = `r-${randomUUID()}`;
    session.access = { ...Object.fromEntries(Object.entries(session.access).filter(([, end]) => end > now)), [accessToken]: expires };
    session.refresh.push({ token: refreshToken, expires: now + refreshLife });
    session.unused = accessToken;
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
