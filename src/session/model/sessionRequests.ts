import type { HttpClient } from '../../backend/http/client';
import { appVersion } from '../../backend/http/headers';
import { type DeviceToken, readDeviceToken, readTokenPair, type TokenPair } from './tokens';

const applicationId = 1;

const nothing = (): void => undefined;

/** The broker's calls around the session itself. */
export class SessionRequests {
  readonly #client: () => HttpClient;
  readonly #serialNumber: () => Promise<string>;

  /** The client is looked up late: it asks the session for its tokens. */
  constructor(client: () => HttpClient, serialNumber: () => Promise<string>) {
    this.#client = client;
    this.#serialNumber = serialNumber;
  }

  async signInDevice(): Promise<DeviceToken> {
    const body = { deviceSerialNumber: await this.#serialNumber(), appVersion };
    // Whoever needs this token waits for it anyway; a client who signs in meanwhile does not.
    return this.#client().send({ area: 'auth', path: 'signin/device', method: 'POST', body, bearer: 'none' }, readDeviceToken);
  }

  async signIn(login: string, password: string): Promise<TokenPair> {
    const body = { login, password, deviceSerialNumber: await this.#serialNumber(), appVersion, rememberMe: true };
    return this.#client().send(
      { area: 'auth', path: 'signin/mobile-user', method: 'POST', body, bearer: 'none', isBlocking: true },
      readTokenPair,
    );
  }

  refresh({ accessToken, refreshToken }: TokenPair): Promise<TokenPair> {
    const body = { accessToken, refreshToken };
    return this.#client().send(
      { area: 'auth', path: 'token/refresh', method: 'POST', body, bearer: 'none', isBlocking: true },
      readTokenPair,
    );
  }

  /** From now on this device gets the client's pushes. */
  async linkDevice(): Promise<void> {
    const body = { serialNumber: await this.#serialNumber(), ApplicationId: applicationId };
    await this.#client().send({ area: 'settings', path: 'users/device', method: 'POST', body, bearer: 'user' }, nothing);
  }

  async unlinkDevice(): Promise<void> {
    const query = { SerialNumber: await this.#serialNumber(), ApplicationId: applicationId };
    await this.#client().send({ area: 'settings', path: 'users/device', method: 'DELETE', query, bearer: 'user' }, nothing);
  }
}
