import { isUnanswered } from '../../backend/http/callOutcome';
import { HttpsException, RefreshTokenException } from '../../backend/http/failures';
import type { HttpClient } from '../../backend/http/httpClient';
import { as, type Refusal } from '../../backend/http/refusals';
import type { ApiRequest } from '../../backend/http/request';
import { applicationId, appVersion } from '../../core/application';
import { serviceUnavailable } from '../../core/failures';
import { UserNotFoundException, WrongPasswordException } from './sessionFailures';
import { type DeviceToken, isExpired, justArrived, readDeviceToken, readTokenPair, type TokenPair } from './tokens';

const wrongLogin = ['login_password_validation_incorrect_hint', 'User name or password is incorrect. Please try again.'] as const;
const wrongLogins: readonly Refusal[] = [
  { status: 401, failure: as(WrongPasswordException, ...wrongLogin) },
  { status: 404, failure: as(UserNotFoundException, ...wrongLogin) },
];
const ended = as(RefreshTokenException, 'refresh_token_exception', "There was a problem in the user's session. Please log in again.");
/** During an outage, gateways may refuse everything. Only the broker's own errors have a trace id. */
const endedByBroker: Refusal['failure'] = (options) =>
  options.serverError?.traceId === undefined ? new HttpsException({ ...options, message: serviceUnavailable }) : ended(options);
/** Other errors, such as a rate limit, do not end the session. */
const endedSession: readonly Refusal[] = [
  { status: 401, failure: ended },
  { status: 400, failure: endedByBroker },
  { status: 403, failure: endedByBroker },
];

const readNewPair = (json: unknown): TokenPair => justArrived(readTokenPair(json));
const readNewDeviceToken = (json: unknown): DeviceToken => justArrived(readDeviceToken(json));

const nothing = (): void => undefined;

/** Requests for tokens and device registration. */
export class SessionRequests {
  readonly #client: () => HttpClient;
  readonly #serialNumber: () => Promise<string>;

  /** `client` is a function because the HTTP client depends on the session. */
  constructor(client: () => HttpClient, serialNumber: () => Promise<string>) {
    this.#client = client;
    this.#serialNumber = serialNumber;
  }

  async signInDevice(): Promise<DeviceToken> {
    const body = { deviceSerialNumber: await this.#serialNumber(), appVersion };
    // Not blocking: a user who signs in at the same time must not wait for it.
    return this.#client().send(
      { area: 'auth', path: 'signin/device', method: 'POST', body, bearer: 'none', retries: 1 },
      readNewDeviceToken,
    );
  }

  async signIn(login: string, password: string): Promise<TokenPair> {
    const body = { login, password, deviceSerialNumber: await this.#serialNumber(), appVersion, rememberMe: true };
    const request: ApiRequest = {
      area: 'auth',
      path: 'signin/mobile-user',
      method: 'POST',
      body,
      bearer: 'none',
      isBlocking: true,
      refusals: wrongLogins,
    };
    const send = (timeLimit: number): Promise<TokenPair> => this.#client().send({ ...request, timeLimit }, readNewPair);
    // The response may be lost, or the network slow.
    return send(10_000).catch((error: unknown) => {
      if (isUnanswered(error)) return send(60_000);
      throw error;
    });
  }

  refresh(pair: TokenPair, resends = 0): Promise<TokenPair> {
    const { accessToken, refreshToken } = pair;
    return this.#client().send(
      {
        area: 'auth',
        path: 'token/refresh',
        method: 'POST',
        body: { accessToken, refreshToken },
        bearer: 'none',
        // All other calls wait for it, unless the previous token is still valid.
        isBlocking: isExpired(pair),
        // Longer each time, in case the network is slow and not dead.
        timeLimit: Math.min(10_000 * 2 ** resends, 60_000),
        refusals: endedSession,
      },
      readNewPair,
    );
  }

  /** From then on the broker sends the user's push messages to this device. */
  async linkDevice(): Promise<void> {
    const body = { serialNumber: await this.#serialNumber(), ApplicationId: applicationId };
    await this.#client().send({ area: 'settings', path: 'users/device', method: 'POST', body, bearer: 'user' }, nothing);
  }

  /** Ends the session at the broker, too. */
  async unlinkDevice(): Promise<void> {
    const query = { SerialNumber: await this.#serialNumber(), ApplicationId: applicationId };
    await this.#client().send({ area: 'settings', path: 'users/device', method: 'DELETE', query, bearer: 'user', retries: 3 }, nothing);
  }
}
