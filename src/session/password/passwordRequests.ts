import type { HttpClient } from '../../backend/http/httpClient';
import { as, type Refusal } from '../../backend/http/refusals';
import type { ApiRequest } from '../../backend/http/request';
import { RequestIds } from '../../backend/http/requestIds';
import { type L10NMessage, unknownError } from '../../core/failures';
import { IncorrectPasswordException, ResourceForPasswordChangeNotFoundException, WrongVerificationCodeException } from './passwordFailures';

export type ConfirmationCodeProvider = 'phone' | 'email';

/** Destination of the code. A phone number consists of country code and number. */
interface Contact {
  readonly provider: ConfirmationCodeProvider;
  readonly value: string;
  readonly countryId: number;
}

interface NewPassword {
  readonly verificationCode: string;
  readonly password: string;
  readonly confirmation: string;
}

const languageId = 0;

const notFound: Readonly<Record<ConfirmationCodeProvider, L10NMessage>> = {
  phone: {
    l10NKey: 'phone_for_password_change_not_found_exception',
    defaultValue: 'The account associated with this phone was not found.',
  },
  email: {
    l10NKey: 'email_for_password_change_not_found_exception',
    defaultValue: 'The account associated with this email was not found.',
  },
};

const refusalsOf = (unknownUser: L10NMessage): readonly Refusal[] => [
  {
    status: 400,
    entry: 'verificationCode',
    failure: as(WrongVerificationCodeException, 'change_password_verification_code_error', 'Verification code is incorrect'),
  },
  {
    status: 400,
    entry: 'incorrect_password',
    failure: as(IncorrectPasswordException, 'change_password_incorrect_password_error', 'Incorrect Password'),
  },
  { status: 404, failure: as(ResourceForPasswordChangeNotFoundException, unknownUser.l10NKey, unknownUser.defaultValue) },
];

export class PasswordRequests {
  readonly #client: Pick<HttpClient, 'send'>;
  readonly #requestIds = new RequestIds();

  constructor(client: Pick<HttpClient, 'send'>) {
    this.#client = client;
  }

  /** Sends the code to the signed-in user's phone and e-mail address. */
  requestChangeCode(countryId: number): Promise<void> {
    return this.#send({
      path: 'profile/password-change-request',
      method: 'POST',
      bearer: 'user',
      body: { languageId, countryId },
      retries: 1,
    });
  }

  requestResetCode({ provider, value, countryId }: Contact): Promise<void> {
    const body = provider === 'phone' ? { languageId, countryId, phone: value } : { languageId, countryId: -1, email: value };
    return this.#send({ path: `users/password-recovery-request/${provider}`, method: 'POST', bearer: 'device', body });
  }

  change({ verificationCode, password, confirmation }: NewPassword, oldPassword: string): Promise<void> {
    const body = { verificationCode, password, passwordConfirmation: confirmation, oldPassword };
    const request = { path: 'profile/password', method: 'PUT', bearer: 'user', body, refusals: refusalsOf(unknownError) } as const;
    return this.#requestIds.use(body, (requestId) => this.#send({ ...request, requestId }));
  }

  reset({ verificationCode, password, confirmation }: NewPassword, { provider, value }: Omit<Contact, 'countryId'>): Promise<void> {
    const body = { verificationCode, newPassword: password, newPasswordConfirmation: confirmation, [provider]: value };
    const path = `users/${provider}/password`;
    const request = { path, method: 'PUT', bearer: 'device', body, refusals: refusalsOf(notFound[provider]) } as const;
    return this.#requestIds.use(body, (requestId) => this.#send({ ...request, requestId }));
  }

  #send(request: Omit<ApiRequest, 'area'>): Promise<void> {
    return this.#client.send({ area: 'auth', ...request }, () => undefined);
  }
}
