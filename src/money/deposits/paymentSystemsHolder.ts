import { accountStatus, type TradingAccount } from '../../accounts/model/account';
import type { HttpClient } from '../../backend/http/httpClient';
import type { L10NMessage } from '../../core/failures';
import { isEqual } from '../../core/isEqual';
import type { Logger } from '../../core/log/logger';
import type { PageMemory } from '../../core/state/pageMemory';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import type { UserService } from '../../session/model/userService';
import type { KYCService } from '../../verification/model/kycService';
import { type MoneyNotice, noPaymentSystems, refusedDepositNotice } from '../../verification/model/moneyRules';
import { requestLimits } from '../model/paymentLimits';
import type { PaymentSystemListing, PaymentSystems } from './paymentSystems';
import { paymentSystemsByCategory } from './paymentSystemsByCategory';

type PaymentSystemsEvent =
  /** `isAgain`: the user has refreshed, so refused methods get another chance. */
  | { readonly type: 'LoadPaymentSystemsEvent'; readonly isAgain?: boolean }
  | { readonly type: 'DescribePaymentSystemsEvent'; readonly categoryId: number };

/** Payment methods, or the reason why there are none. */
export type PaymentSystemsData =
  | { readonly notice: MoneyNotice; readonly groups?: undefined; readonly descriptions?: undefined }
  | (PaymentSystemListing & { readonly notice?: undefined });

interface Services {
  readonly account: TradingAccount;
  readonly systems: PaymentSystems;
  readonly memory: Pick<PageMemory, 'depositCategoryId'>;
  readonly client: Pick<HttpClient, 'send'>;
  readonly kyc: Pick<KYCService, 'depositNotice'>;
  readonly users: Pick<UserService, 'user' | 'refresh'>;
  readonly configuration: Pick<RemoteConfiguration, 'list'>;
  readonly log: Logger;
}

const hasText = (description: L10NMessage | undefined): boolean => Boolean(description?.l10NKey || description?.defaultValue);

/** Payment methods of one account. Another account gets its own holder. */
export class PaymentSystemsHolder extends StateHolder<PaymentSystemsEvent, PaymentSystemsData, Services> {
  protected readonly name = 'PaymentSystemsBloc';

  constructor(services: Services) {
    const data = services.systems.listing(services.account);
    super(services, data ? { data } : { isLoading: true }, { type: 'LoadPaymentSystemsEvent' });
    this.follow(services.systems.changes, () => ({ type: 'LoadPaymentSystemsEvent' }));
  }

  protected readonly handlers: Handlers<PaymentSystemsEvent> = {
    LoadPaymentSystemsEvent: async ({ isAgain }) => {
      const { systems, users, memory } = this.services;
      if (isAgain) systems.reopen();
      // The user may have been approved since the last request.
      if (users.user.value?.statusNumber !== 'approved') {
        users.refresh().catch((error: unknown) => this.log.exception('The user cannot be refreshed', error, this.name));
      }
      if (!this.state.data) this.change({ isLoading: true });
      const data = await this.#load();
      this.#show(data);
      const shown = data.groups?.find(({ category }) => category.id === memory.depositCategoryId) ?? data.groups?.[0];
      if (shown) void this.add({ type: 'DescribePaymentSystemsEvent', categoryId: shown.category.id });
    },

    DescribePaymentSystemsEvent: async ({ categoryId }) => {
      const { systems, account } = this.services;
      const shown = this.state.data;
      const group = shown?.groups?.find(({ category }) => category.id === categoryId);
      await Promise.all(
        (group?.providers ?? []).map(async ({ id }) => {
          if (hasText(shown?.descriptions?.get(id))) return;
          // Ignored here: opening the method reports the error.
          const details = await systems.details(account, id).catch(() => undefined);
          const { data } = this.state;
          if (!data?.groups) return;
          const description = details?.description ?? { l10NKey: '', defaultValue: '' };
          if (isEqual(data.descriptions.get(id), description)) return;
          this.#show({ ...data, descriptions: new Map([...data.descriptions, [id, description]]) });
        }),
      );
    },
  };

  #show(data: PaymentSystemsData): void {
    const { systems, account } = this.services;
    this.change({ isLoading: false, data });
    systems.keepListing(account, data.groups ? data : undefined);
  }

  async #load(): Promise<PaymentSystemsData> {
    const { account, systems, client, kyc, users, configuration } = this.services;
    const notice = await kyc.depositNotice();
    if (notice) return { notice };
    const limits = await requestLimits(client, { kind: 'deposit', from: account });
    // For a disabled account the refusal says nothing about the user; the reason is shown next to the account.
    if (!limits.isAllowed && accountStatus(account) === 'enabled') return { notice: refusedDepositNotice(limits.reason, users.user.value) };
    const groups = paymentSystemsByCategory(await systems.list(account), configuration.list('forbidden_deposit_category_ids'));
    if (groups.length === 0) return { notice: noPaymentSystems };
    return { groups, closed: systems.closed(account), descriptions: this.state.data?.groups ? this.state.data.descriptions : new Map() };
  }
}
