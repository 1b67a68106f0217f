import { BehaviorSubject } from 'rxjs';
import type { HttpClient } from '../../backend/http/httpClient';
import { readFile } from '../../backend/http/readFile';
import { as, type Refusal } from '../../backend/http/refusals';
import type { ApiRequest } from '../../backend/http/request';
import type { NamedStore } from '../../backend/storage/namedStores';
import { fetchCode } from '../../core/async/fetchCode';
import { AppException } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { required, requiredList } from '../../core/wire/json';
import { DeleteAccountRequestException, WalletNotFoundException } from './sessionFailures';
import { readUser, type User } from './user';
import type { Wallet } from './wallet';

const tag = 'UserService';
const deletionKey = 'deletionRequestedUsers';

export const userRequest: ApiRequest = { area: 'personal', path: 'current-extended', bearer: 'user' };
export const walletRequest: ApiRequest = {
  area: 'personal',
  path: 'wallet',
  bearer: 'user',
  refusals: [{ status: 404, failure: as(WalletNotFoundException) }],
};

const askedBefore: readonly Refusal[] = [
  {
    status: 400,
    entry: 'delete_request_already_created',
    failure: as(DeleteAccountRequestException, 'validation_error_delete_request_already_created', 'Delete request already created'),
  },
];

const readIds = (value: unknown): readonly string[] => requiredList(value, (id) => required(id, 'string', deletionKey));

/** The signed-in user and their e-wallet, as last received from the broker. */
export class UserService {
  readonly user = new BehaviorSubject<User | undefined>(undefined);
  readonly wallet = new BehaviorSubject<Wallet | undefined>(undefined);

  readonly #client: Pick<HttpClient, 'send'>;
  readonly #store: Pick<NamedStore, 'read' | 'write'>;
  readonly #log: Logger;
  /** Aborted at sign-out, so that late responses are dropped. */
  #presence = new AbortController();
  #avatar: { readonly id: string; readonly picture: Promise<Blob> } | undefined;

  constructor(client: Pick<HttpClient, 'send'>, store: Pick<NamedStore, 'read' | 'write'>, log: Logger) {
    this.#client = client;
    this.#store = store;
    this.#log = log;
  }

  async refresh(): Promise<User> {
    const { signal } = this.#presence;
    // Not awaited, and a failure has no effect.
    this.refreshWallet().catch((error: unknown) => this.#log.info(`The wallet is not refreshed: ${error}`, tag));
    const user = await this.#client.send(userRequest, readUser);
    if (!signal.aborted) this.user.next(user);
    return user;
  }

  async refreshWallet(): Promise<Wallet | undefined> {
    const { signal } = this.#presence;
    // Decimals are no part of the start page.
    const { readWallet } = await fetchCode(() => import('./wallet'));
    const wallet = await this.#client.send(walletRequest, readWallet).catch((error: unknown) => {
      if (error instanceof WalletNotFoundException) return undefined;
      throw error;
    });
    if (!signal.aborted) this.wallet.next(wallet);
    return wallet;
  }

  /** Bound, so that it can be passed on. The picture never changes under its id, so it is loaded once. */
  readonly loadAvatar = (id: string): Promise<Blob> => {
    if (this.#avatar?.id === id) return this.#avatar.picture;
    const picture = this.#client.send(
      { area: 'personal', path: `avatar/${encodeURIComponent(id)}`, bearer: 'user', answer: 'file' },
      readFile,
    );
    const avatar = { id, picture };
    this.#avatar = avatar;
    picture.catch((error: unknown) => {
      if (this.#avatar === avatar) this.#avatar = undefined;
      this.#log.exception('Image file load failed', error, 'LoadImageEvent');
    });
    return picture;
  };

  /** Clears everything at sign-out. */
  forget(): void {
    this.#presence.abort();
    this.#presence = new AbortController();
    this.#avatar = undefined;
    this.user.next(undefined);
    this.wallet.next(undefined);
  }

  async isDeletionRequested(): Promise<boolean> {
    const id = this.user.value?.id;
    return id !== undefined && (await this.#deletionRequests()).includes(id);
  }

  async requestDeletion(): Promise<void> {
    const id = this.user.value?.id;
    if (id === undefined) {
      const text = 'Can not delete account. User is not authorized.';
      throw new AppException({ message: { l10NKey: 'account_deletion_not_authorized_exception', defaultValue: text } });
    }
    try {
      await this.#client.send(
        { area: 'personal', path: 'account-deletion-request', method: 'POST', bearer: 'user', retries: 1, refusals: askedBefore },
        () => undefined,
      );
    } catch (error) {
      // The request already exists, for example from another device: that counts as success.
      if (!(error instanceof DeleteAccountRequestException)) throw error;
    }
    // The broker has accepted the request. If storing this fails, the user is only asked again.
    await this.#deletionRequests()
      .then((ids) => this.#store.write(deletionKey, [...new Set([...ids, id])]))
      .catch((error: unknown) => this.#log.exception('The deletion request cannot be noted', error, tag));
  }

  async #deletionRequests(): Promise<readonly string[]> {
    return (await this.#store.read(deletionKey, readIds)) ?? [];
  }
}
