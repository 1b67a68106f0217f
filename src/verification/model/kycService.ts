import type { HttpClient } from '../../backend/http/httpClient';
import { withTimeout } from '../../core/async/withTimeout';
import { AppException, noAnswer } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { type JsonObject, required } from '../../core/wire/json';
import { busy } from '../../design/page/busy';
import type { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import type { Countries } from '../../platform/countries/countries';
import type { UserService } from '../../session/model/userService';
import type { IdentityCheckSession } from './identityCheck';
import { depositNotice, type MoneyNotice, needsApproval, type UserVerificationFlow } from './moneyRules';
import { userCountry } from './userCountry';
import { noIdentityCheck, RequestedVerificationNotSupportedException } from './verificationFailures';

/** Data of a check, signed by the broker: must be passed on unchanged. */
type SignedInspection = JsonObject;

/** `legacyFallback`: the user uploads documents instead. */
export type VerificationResult = 'success' | 'rejected' | 'failed' | 'legacyFallback';

interface Parts {
  readonly client: Pick<HttpClient, 'send'>;
  readonly users: Pick<UserService, 'user' | 'refresh'>;
  readonly countries: Pick<Countries, 'load' | 'byId' | 'byPhone'>;
  readonly configuration: Pick<RemoteConfiguration, 'list'>;
  readonly navigation: Pick<Navigation, 'push'>;
  /** Shows the identity service. Resolves when it closes, with whether the user has done their part. */
  readonly openCheck: (session: IdentityCheckSession) => Promise<boolean>;
  readonly log: Logger;
}

interface Check extends Pick<IdentityCheckSession, 'left'> {
  /** `account`: verifies the identity, `selfie`: verifies that the user is present. */
  readonly kind: 'account' | 'selfie';
}

const tag = 'KYCService';
const sdkTag = 'SumsubService';
/** The user waits for the token. */
const tokenTimeout = 15_000;

/** Whether the user has to be verified, and how. */
export class KYCService {
  readonly #parts: Parts;
  /** Aborted at sign-out. */
  readonly #presence = new AbortController();
  /** The user's record could not be read after their last check, which they may have passed. */
  #isOutdated = false;

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /** Reason against a deposit that is known without asking the broker. */
  async depositNotice(): Promise<MoneyNotice | undefined> {
    const { users, countries, configuration } = this.#parts;
    const user = users.user.value;
    const forced = configuration.list('force_deposit_kyc');
    // Most users do not have to wait for the list of countries.
    const country = forced.length > 0 && needsApproval(user) ? await userCountry(user, countries) : undefined;
    return depositNotice({ user, country: country?.shortCode, forced });
  }

  /** Opens the missing step, unless the user leaves the page before. Resolves when they are back. */
  takeStep = async (flow: UserVerificationFlow): Promise<void> => {
    const left = busy.pageLeft;
    if (flow === 'kyc' && (await this.verifyAccount()) !== 'legacyFallback') return;
    if (!left.aborted) await this.#parts.navigation.push(routes.userVerify.location({ flow }));
  };

  /** Starts the verification. It begins with the application for a real account. */
  verifyClient = async (): Promise<void> => {
    const { users, navigation } = this.#parts;
    if (users.user.value?.isSigned) await this.takeStep('kyc');
    else await navigation.push(routes.realAccount.location({ inReg: true }));
  };

  async verifyAccount(): Promise<VerificationResult> {
    const { users, log } = this.#parts;
    if (this.#isOutdated) await this.#refresh();
    if (!needsApproval(users.user.value)) {
      log.info(users.user.value ? 'User do not need approve' : 'User not found', tag);
      return 'failed';
    }
    if (users.user.value?.inspectionType !== 'auto') return 'legacyFallback';
    const left = busy.pageLeft;
    try {
      await this.#open({ kind: 'account', left }, async () => this.#accessToken('accounts', await this.#createInspection()));
    } catch (error) {
      if (error instanceof RequestedVerificationNotSupportedException) return 'legacyFallback';
      if (left.aborted) return 'failed';
      throw error;
    }
    log.info('Sumsub SDK window closed', tag);
    // Only the broker's result counts, not what the service's page reports.
    await this.#refresh();
    const user = users.user.value;
    if (!user) return 'failed';
    return needsApproval(user) ? 'rejected' : 'success';
  }

  /**
   * Verifies that the user is present, unless they have left. Resolves with whether they completed the check; the broker reports
   * the result.
   */
  checkLiveness(inspection: SignedInspection, left: AbortSignal): Promise<boolean> {
    return this.#open({ kind: 'selfie', left }, () => this.#accessToken('selfies', inspection));
  }

  dispose(): void {
    this.#presence.abort();
  }

  async #refresh(): Promise<void> {
    const { users, log } = this.#parts;
    try {
      await users.refresh();
      this.#isOutdated = false;
    } catch (error) {
      log.exception('The user cannot be refreshed', error, tag);
      this.#isOutdated = true;
    }
  }

  async #open({ kind, left }: Check, fetchToken: () => Promise<string>): Promise<boolean> {
    const { openCheck, log } = this.#parts;
    const renewToken = () => withTimeout(tokenTimeout, fetchToken, () => new AppException({ message: noAnswer }));
    // Before a deposit its form shows that it is busy.
    const accessToken = await (kind === 'selfie' ? renewToken() : busy.during(renewToken));
    const flow = kind === 'selfie' ? '[DepositLivenessCheck]' : '[VerifyAccount]';
    const isDone = await openCheck({
      accessToken,
      renewToken,
      log: (line) => log.info(`${flow} ${line}`, sdkTag),
      signal: this.#presence.signal,
      left,
    });
    log.info(`Result: ${isDone ? 'submitted' : 'closed'}`, sdkTag);
    return isDone;
  }

  #createInspection(): Promise<SignedInspection> {
    const request = {
      area: 'personal',
      path: 'inspections',
      method: 'POST',
      bearer: 'user',
      retries: 1,
      refusals: noIdentityCheck,
    } as const;
    return this.#parts.client.send(request, (json) => required(json, 'map', 'SignedInspection'));
  }

  #accessToken(path: 'accounts' | 'selfies', body: SignedInspection): Promise<string> {
    const request = { area: 'sumsub', path: `inspections/${path}`, method: 'POST', body, bearer: 'user', retries: 1 } as const;
    return this.#parts.client.send(request, (json) => required(required(json, 'map').accessToken, 'string', 'SdkAccessToken'));
  }
}
