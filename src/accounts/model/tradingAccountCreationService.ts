import { RequestIds } from '../../backend/http/requestIds';
import { required } from '../../core/wire/json';
import { optionalDecimal } from '../../core/wire/readDecimal';
import { accountTypes, type TradingAccount } from './account';
import type { AccountServerType, TradingAccountTypeData, TradingAccountTypeOptions } from './accountTypeOptions';
import type { NewAccountModel } from './newAccountModel';
import { type AccountOpening, type AccountOwner, openAccount, requestOffers } from './openAccount';

/** Lists the account types on offer, and opens accounts. */
export class TradingAccountCreationService {
  readonly #sources: AccountOpening;
  /** Outlive the page: whoever leaves it and tries again must not get two accounts. */
  readonly #requestIds = new RequestIds();

  constructor(sources: AccountOpening) {
    this.#sources = sources;
  }

  async loadAccountTypeOptions(serverType: AccountServerType, user: AccountOwner): Promise<TradingAccountTypeOptions> {
    const options = await requestOffers(this.#sources.client, serverType, user);
    // The limits depend on the country.
    if (serverType === 'demo' || !user.countryCode) return options;
    return { ...options, items: await Promise.all(options.items.map((item) => this.#withFirstDeposit(item, user))) };
  }

  createTradingAccount(
    serverType: AccountServerType,
    chosen: NewAccountModel,
    user: AccountOwner,
    known: readonly TradingAccount[],
    signal: AbortSignal,
  ): Promise<TradingAccount> {
    const { tradingAccountTypeData: data, balance, leverage } = chosen;
    return this.#requestIds.use([serverType, data.type, balance, leverage], (requestId) =>
      openAccount(this.#sources, serverType, chosen, user, known, { requestId, signal }),
    );
  }

  async #withFirstDeposit(data: TradingAccountTypeData, { countryCode }: AccountOwner): Promise<TradingAccountTypeData> {
    const minDeposit = await this.#sources.client.send(
      {
        area: 'payments',
        path: 'deposit-reference/first-deposit-limits',
        query: { tradingAccountType: accountTypes.indexOf(data.type), country: countryCode },
        bearer: 'user',
      },
      (json) => optionalDecimal(required(json, 'map', 'limits').minAmount, 'minAmount'),
    );
    return minDeposit ? { ...data, minDeposit } : data;
  }
}
