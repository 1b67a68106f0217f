import { mayBeDone } from '../../../backend/http/callOutcome';
import type { NamedStore } from '../../../backend/storage/namedStores';
import { delay } from '../../../core/async/delay';
import type { FieldFailure } from '../../../core/failures';
import type { Logger } from '../../../core/log/logger';
import type { Analytics } from '../../../platform/analytics/analytics';
import type { AuthService } from '../../model/authService';
import { maxConfirmationAttempts } from '../../model/maxConfirmationAttempts';
import { recentRegistration } from '../../model/recentRegistration';
import { UserNotFoundException, WrongPasswordException } from '../../model/sessionFailures';
import { leadSource } from './leadSource';
import { normalizeName } from './nameRules';
import type { Lead, RegistrationContacts, RegistrationData, RegistrationInput } from './registrationData';
import type { registrationDraft } from './registrationDraft';
import {
  AccountCreatedFailure,
  EmailAlreadyRegisteredFailure,
  LeadEndedFailure,
  PhoneAlreadyRegisteredFailure,
  ProhibitedCountryFailure,
  RegistrationEmailExistException,
  RegistrationPhoneExistException,
  WrongValidationSmsCodeException,
} from './registrationFailures';
import type { RegistrationRequests } from './registrationRequests';

interface Services {
  readonly requests: RegistrationRequests;
  readonly session: Pick<AuthService, 'signIn'>;
  readonly analytics: Pick<Analytics, 'logEvent' | 'attribution' | 'origin'>;
  readonly preferences: Pick<NamedStore, 'write'>;
  readonly draft: typeof registrationDraft;
  /** Tells the broker where the user came from. */
  readonly sourcePage: string;
  readonly log: Logger;
}

/** `onePage` is the older registration. */
type RegistrationFlow = 'pages' | 'onePage';

const nothingTyped: RegistrationInput = {
  residenceIso: '',
  countryIso: '',
  phone: '',
  email: '',
  referralCode: '',
  isAccepted: false,
  firstName: '',
  lastName: '',
  password: '',
};

const tag = 'Registration';
const timeToBeKnown = 1500;
/** Milliseconds in which no second code is sent to the same contacts. */
const codeIsFresh = 60_000;
/** Milliseconds in which a code can be used. */
const codeIsValid = 600_000;

const endings = [LeadEndedFailure, RegistrationPhoneExistException, RegistrationEmailExistException];

/** The registration, from the contacts to the signed-in user. After a reload the code has to be typed again. */
export class Registration {
  /** Input of all steps, for going back. */
  input: RegistrationInput;
  /** Country that the broker refused at the last step. */
  refusedCountryIso: string | undefined;
  /** The user has confirmed that they do not live in the unsupported country. Asked once per start. */
  isNoResident = false;
  readonly #services: Services;
  #lead: Lead | undefined;
  /** Password of an account that may have been created, although its response was lost. */
  #unsurePassword: string | undefined;
  #completion: Promise<void> | undefined;
  /** Incremented on every restart: results for an older number are dropped. */
  #turn = 0;

  constructor(services: Services) {
    this.#services = services;
    const begun = services.draft.read();
    this.input = { ...nothingTyped, ...begun?.input };
    this.#lead = begun?.lead;
  }

  #hold(lead: Lead | undefined): void {
    this.#lead = lead;
    this.#services.draft.write(this.input, lead);
  }

  get lead(): Lead | undefined {
    return this.#lead;
  }

  get isCodeUsedUp(): boolean {
    return (this.#lead?.wrongCodes ?? 0) >= maxConfirmationAttempts;
  }

  keep(typed: Partial<RegistrationInput>): void {
    this.input = { ...this.input, ...typed };
    this.#services.draft.write(this.input, this.#lead);
  }

  /** Sends a code to new contacts. If the contacts have not changed, the registration continues where it was. */
  async begin(contacts: RegistrationContacts): Promise<void> {
    const isBegun = this.#isBegun(contacts);
    if (isBegun && this.#unsurePassword === undefined) return;
    const { requests } = this.#services;
    const turn = ++this.#turn;
    // With another phone number, that account is not the user's.
    if (contacts.phone.fullNumber !== this.#lead?.contacts.phone.fullNumber) this.#unsurePassword = undefined;
    if (await requests.isPhoneRegistered(contacts)) {
      if (await this.#findsOwnAccount(contacts)) return;
      throw new PhoneAlreadyRegisteredFailure();
    }
    if (await requests.isEmailRegistered(contacts)) throw new EmailAlreadyRegisteredFailure();
    if (!isBegun) await this.#sendCode(contacts, turn);
  }

  async resendCode(): Promise<void> {
    if (this.#lead) await this.#sendCode(this.#lead.contacts, this.#turn);
  }

  async verify(code: string): Promise<void> {
    const lead = this.#lead;
    if (!lead) throw new LeadEndedFailure();
    const turn = this.#turn;
    await this.#services.requests.verifyLeadCode(lead.id, code).catch(this.#noteRefusal);
    if (turn !== this.#turn) return;
    this.#hold({ ...lead, code });
    // Invalidates pending results.
    this.#turn++;
  }

  async storeNames(flow: RegistrationFlow): Promise<void> {
    const lead = this.#confirmedLead();
    const turn = this.#turn;
    await this.#services.requests.updateLeadNames(this.#dataOf(lead), flow === 'pages' ? 0 : undefined).catch(this.#noteRefusal);
    if (turn === this.#turn) this.#hold({ ...lead, isNamed: true });
  }

  /** Creates the account and signs the user in. Concurrent calls share one run. */
  complete(flow: RegistrationFlow): Promise<void> {
    this.#completion ??= this.#complete(flow).finally(() => {
      this.#completion = undefined;
    });
    return this.#completion;
  }

  async #complete(flow: RegistrationFlow): Promise<void> {
    const { analytics } = this.#services;
    const data = this.#dataOf(this.#confirmedLead());
    const isOwn = this.#unsurePassword === data.password;
    const { accountId, taken } = await this.#register(data, flow);
    setTimeout(() => analytics.logEvent('pa_registered', { userId: accountId, country: data.residence.name }), 1000);
    // Sign-in is retried, because a new user may be unknown for a moment. If the account existed before, there is a single
    // attempt, to avoid locking it; and it is delayed, because the browser may have sent the registration twice.
    const isNew = !taken || isOwn;
    if (!isNew) await delay(timeToBeKnown);
    await this.#enter(data, data.password, isNew ? 10 : 0).catch((error: unknown) => {
      if (!(error instanceof WrongPasswordException || error instanceof UserNotFoundException)) throw error;
      throw isNew ? new AccountCreatedFailure() : taken;
    });
  }

  async #enter({ phone }: RegistrationContacts, password: string, retries: number): Promise<void> {
    const { session, preferences, log } = this.#services;
    await recentRegistration
      .mark(preferences)
      .catch((error: unknown) => log.exception('The end of the registration cannot be kept', error, tag));
    await session.signIn(phone.fullNumber, password, { retries });
    this.forget();
  }

  /** The contacts may belong to the account from an earlier attempt whose response was lost. Then the user is signed in. */
  async #findsOwnAccount(contacts: RegistrationContacts): Promise<boolean> {
    if (this.#unsurePassword === undefined) return false;
    return this.#enter(contacts, this.#unsurePassword, 10).then(
      () => true,
      () => false,
    );
  }

  /** `taken`: a contact already has an account, which may be from an earlier attempt. */
  async #register(data: RegistrationData, flow: RegistrationFlow): Promise<{ readonly accountId?: string; readonly taken?: FieldFailure }> {
    const { requests, analytics, log } = this.#services;
    try {
      const register = flow === 'pages' ? requests.registerAccountV3(data) : requests.registerAccount(data);
      const accountId = await register.catch(this.#noteRefusal);
      this.#unsurePassword = data.password;
      if (flow === 'pages') analytics.logEvent('new_live_acct_2.0_countries_submitted');
      return { accountId };
    } catch (error) {
      if (error instanceof ProhibitedCountryFailure) this.refusedCountryIso = data.phoneCountry.shortCode;
      if (mayBeDone(error)) this.#unsurePassword = data.password;
      if (!(error instanceof RegistrationPhoneExistException || error instanceof RegistrationEmailExistException)) throw error;
      log.info(`${error.name} on registration. Proceed to the authorization attempt.`, tag);
      return {
        taken: error instanceof RegistrationPhoneExistException ? new PhoneAlreadyRegisteredFailure() : new EmailAlreadyRegisteredFailure(),
      };
    }
  }

  forget(): void {
    this.input = nothingTyped;
    this.#lead = undefined;
    this.#unsurePassword = undefined;
    this.#turn++;
    this.#services.draft.clear();
  }

  #isBegun(contacts: RegistrationContacts): boolean {
    const lead = this.#lead;
    if (!lead || lead.isOver || this.isCodeUsedUp || JSON.stringify(contacts) !== JSON.stringify(lead.contacts)) return false;
    // After a reload the user is back to type the code of the message, not to get another one.
    return lead.code !== undefined || Date.now() - lead.sentAt < (lead.isRestored ? codeIsValid : codeIsFresh);
  }

  readonly #noteRefusal = (error: unknown): never => {
    const lead = this.#lead;
    if (lead && error instanceof WrongValidationSmsCodeException) this.#hold({ ...lead, wrongCodes: (lead.wrongCodes ?? 0) + 1 });
    if (lead && endings.some((Ending) => error instanceof Ending)) this.#hold({ ...lead, isOver: true });
    throw error;
  };

  async #sendCode(contacts: RegistrationContacts, turn: number): Promise<void> {
    const { requests, analytics, sourcePage } = this.#services;
    const [attribution, origin] = await Promise.all([analytics.attribution(), analytics.origin()]);
    if (turn !== this.#turn) return;
    const id = await requests.createLead(contacts, this.#names, leadSource(sourcePage, attribution, origin));
    if (turn === this.#turn) this.#hold({ contacts, id, sentAt: Date.now() });
  }

  get #names(): { readonly firstName: string; readonly lastName: string } {
    return { firstName: normalizeName(this.input.firstName), lastName: normalizeName(this.input.lastName) };
  }

  #confirmedLead(): Lead & { readonly code: string } {
    const lead = this.#lead;
    if (lead?.code === undefined) throw new LeadEndedFailure();
    return { ...lead, code: lead.code };
  }

  #dataOf({ contacts, id, code }: Lead & { readonly code: string }): RegistrationData {
    return { ...contacts, ...this.#names, leadId: id, verificationCode: code, password: this.input.password };
  }
}
