import type { HubConnection as SignalRConnection } from '@microsoft/signalr';
import { tenant } from '../../core/application';
import { fetchCode } from '../../core/async/fetchCode';
import type { Endpoints } from '../http/endpoints';
import type { TokenProvider } from '../http/tokenProvider';

/** One open connection to a hub. It does not reconnect by itself. */
export interface HubSocket {
  invoke(method: string, argument: unknown): Promise<unknown>;
  stop(): Promise<void>;
}

export interface HubListeners {
  /** Handlers by method name. They get the records of one message. */
  readonly events: Readonly<Record<string, (records: readonly unknown[]) => void>>;
  readonly onClose: (error: Error | undefined) => void;
}

export type ConnectHub = (listeners: HubListeners) => Promise<HubSocket>;

/** Milliseconds for each step of connecting. Trading waits for it, so a lost response must not hold it up for long. */
const connectLimit = 10_000;
const longestConnectLimit = 40_000;
const unusedLimit = 60_000;
/** The broker sends something at least every 15 seconds. With a longer timeout, old prices would pass for live ones. */
const silenceLimit = 18_500;
const isRefusedToken = (error: unknown): boolean => /\b401\b|unauthorized/i.test(String(error));

/** Records arrive as one list, or from some servers as separate arguments. */
const recordsOf = (args: readonly unknown[]): readonly unknown[] => (args.length === 1 && Array.isArray(args[0]) ? args[0] : args);

type SocketKind = Readonly<Pick<typeof WebSocket, 'OPEN'>> & (new (address: string) => Pick<WebSocket, 'send' | 'close' | 'readyState'>);

export interface HubEndpoint {
  readonly endpoints: Pick<Endpoints, 'hubUrl' | 'lookAgain'>;
  readonly hub: Parameters<Endpoints['hubUrl']>;
  readonly tokens: Pick<TokenProvider, 'userToken' | 'expire'>;
  /** Replaces the browser's own WebSocket. */
  readonly socket?: () => SocketKind;
}

export const loadHubCode = () => import('@microsoft/signalr');

/** Opens a connection with the user's current token, and retries once with a new one if it is refused. */
async function open({ endpoints, hub, tokens, socket }: HubEndpoint, timeout = connectLimit): Promise<SignalRConnection> {
  const Socket = (socket?.() ?? WebSocket) as typeof WebSocket;
  const { HttpTransportType, HubConnectionBuilder, LogLevel } = await fetchCode(loadHubCode);

  const connect = async (token: string): Promise<SignalRConnection> => {
    let opening: WebSocket | undefined;
    let limit: ReturnType<typeof setTimeout> | undefined;
    let giveUp = (): void => undefined;
    const silence = new Promise<never>((_, reject) => {
      giveUp = () => reject(new Error('The hub does not answer'));
    });
    const allow = (time: number): void => {
      clearTimeout(limit);
      limit = setTimeout(giveUp, time);
    };
    const begun = performance.now();
    class OwnSocket extends Socket {
      /** Called after the negotiation, which takes one round trip. The socket takes four over https. */
      constructor(address: string | URL) {
        super(address);
        opening = this;
        allow(Math.min(Math.max(connectLimit, 4 * (performance.now() - begun)), 2 * timeout));
      }
    }
    const connection = new HubConnectionBuilder()
      .withUrl(endpoints.hubUrl(...hub), {
        transport: HttpTransportType.WebSockets,
        headers: { 'X-Tenant-Name': tenant },
        withCredentials: false,
        timeout,
        accessTokenFactory: () => token,
        // Missing in the library's types.
        ...{ WebSocket: OwnSocket },
      })
      .withKeepAliveInterval(15_000)
      .withServerTimeout(silenceLimit)
      // Its log lines contain the address with the token.
      .configureLogging(LogLevel.None)
      .build();
    try {
      allow(timeout);
      await Promise.race([connection.start(), silence]);
      return connection;
    } catch (error) {
      // `stop` waits for a socket that is still connecting, and browsers give that up only after minutes.
      opening?.close();
      connection.stop().catch(() => undefined);
      throw error;
    } finally {
      clearTimeout(limit);
    }
  };

  const userToken = async (): Promise<string> => {
    const token = await tokens.userToken();
    if (token === undefined) throw new Error('Nobody is signed in');
    return token;
  };

  const token = await userToken();
  try {
    return await connect(token);
  } catch (error) {
    if (!isRefusedToken(error)) {
      // The next attempt uses a domain that answers.
      void endpoints.lookAgain();
      throw error;
    }
    tokens.expire(token);
    return connect(await userToken());
  }
}

const early = new Map<string, Promise<SignalRConnection>>();

async function takeEarly(user: string): Promise<SignalRConnection | undefined> {
  const connection = await early.get(user)?.catch(() => undefined);
  early.delete(user);
  return connection?.state === 'Connected' ? connection : undefined;
}

/**
 * Opens a connection before `user` needs it, for example while they type the access code: connecting takes longest on a slow
 * network. Nothing is sent until then. The returned function closes the connection unless it has been used.
 */
export function preconnect(user: string, endpoint: HubEndpoint): () => void {
  const connection = open(endpoint);
  early.set(user, connection);
  const end = (): void => {
    if (early.get(user) !== connection) return;
    early.delete(user);
    connection.then((unused) => unused.stop()).catch(() => undefined);
  };
  connection.catch(end);
  const limit = setTimeout(end, unusedLimit);
  return () => {
    clearTimeout(limit);
    end();
  };
}

/** Connects to a hub, or takes over the connection that `preconnect` has opened for `user`. */
export function hubConnector(endpoint: HubEndpoint, user?: string): ConnectHub {
  let timeout = connectLimit;
  const connect = async (): Promise<SignalRConnection> => {
    const limit = timeout;
    const begun = performance.now();
    timeout = connectLimit;
    try {
      return await open(endpoint, limit);
    } catch (error) {
      // After a silence the next attempt gets more time, in case the network is slow and not dead.
      if (performance.now() - begun >= limit) timeout = Math.min(limit * 2, longestConnectLimit);
      throw error;
    }
  };
  return async (listeners) => {
    const connection = (user !== undefined && (await takeEarly(user))) || (await connect());
    for (const [method, handler] of Object.entries(listeners.events)) {
      // An event without arguments is broken. An empty list comes as one argument and means that there is nothing left.
      connection.on(method, (...args) => args.length > 0 && handler(recordsOf(args)));
    }
    connection.onclose((error) => listeners.onClose(error));
    return connection;
  };
}
