import { mayBeDone } from '../../backend/http/callOutcome';
import { randomId } from '../../core/randomId';
import { required } from '../../core/wire/json';
import { optionalDecimal } from '../../core/wire/readDecimal';
import { accountTypes, type TradingAccount } from './account';
import type { AccountServerType, TradingAccountTypeData, TradingAccountTypeOptions } from './accountTypeOptions';
import type { NewAccountModel } from './newAccountModel';
import { type AccountOpening, type AccountOwner, openAccount, requestOffers } from './openAccount';

/** Lists the account types on offer, and opens accounts. */
export class TradingAccountCreationService {
  readonly #sources: AccountOpening;
  /** The broker opens one account for each id, so an attempt keeps its id while its outcome is unknown. */
  #attempt: { readonly chosen: NewAccountModel; readonly requestId: string } | undefined;

  constructor(sources: AccountOpening) {
    this.#sources = sources;
  }

  async loadAccountTypeOptions(serverType: AccountServerType, user: AccountOwner): Promise<TradingAccountTypeOptions> {
    const options = await requestOffers(this.#sources.client, serverType, user);
    // The limits depend on the country.
    if (serverType === 'demo' || !user.countryCode) return options;
    return { ...options, items: await Promise.all(options.items.map((item) => this.#withFirstDeposit(item, user))) };
  }

  async createTradingAccount(
    serverType: AccountServerType,
    chosen: NewAccountModel,
    user: AccountOwner,
    known: readonly TradingAccount[],
    signal: AbortSignal,
  ): Promise<TradingAccount> {
    if (this.#attempt?.chosen !== chosen) this.#attempt = { chosen, requestId: randomId() };
    const { requestId } = this.#attempt;
    try {
      const account = await openAccount(this.#sources, serverType, chosen, user, known, { requestId, signal });
      this.#attempt = undefined;
      return account;
    } catch (error) {
      if (!mayBeDone(error)) this.#attempt = undefined;
      throw error;
    }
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
