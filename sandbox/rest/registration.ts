import { randomUUID } from 'node:crypto';
import { fullPhone, normalEmail } from '../clients/clients';
import { countryById } from '../clients/countries';
import type { Client } from '../clients/state';
import { Failure } from '../http/failure';
import type { Fields } from '../http/fields';
import type { Call, Routes } from '../http/routes';
import type { World } from '../world';
import { isGoodPassword } from './auth';
import { isProhibited } from './remoteConfiguration';

export function registrationRoutes(routes: Routes, { clients, clock, codes, notifier, store }: World): void {
  const isTaken = (query: Fields): boolean =>
    query.has('email')
      ? clients.byEmail(query.text('email')) !== undefined
      : clients.byPhone(query.text('phoneCode') + query.text('phone')) !== undefined;

  routes.device('HEAD', '/api/personal/v1/registration', ({ query, reply }) => reply.code(isTaken(query) ? 200 : 404).send());

  /** The current sign-up verifies the phone by a code, the legacy one by a lead verified earlier. */
  const register = ({ body }: Call, withCode: boolean): object => {
    const client = newClient(body, clock.now());
    const leadId = body.maybe('leadId', body.text);
    const countryId = body.integer('countryId');
    if (clients.byPhone(client.phoneCode + client.phone)) throw Failure.field('phone', 'phone_already_exists');
    if (clients.byEmail(client.email)) throw Failure.field('email', 'email_already_exists');
    // Otherwise anybody could register the phone number or e-mail address of somebody else with a code for their own.
    const lead = store.state.leads.find(({ id, phone, email }) => id === leadId && phone === fullPhone(client) && email === client.email);
    if (withCode) {
      const code = body.text('verificationCode');
      const isRight = lead === undefined || lead.verifiedCode === code || codes.check('sign-up', [lead.phone], code);
      if (!isRight) throw Failure.field('verificationCode', 'wrong_verification_code');
    }
    if (!lead || (!withCode && lead.verifiedCode === undefined)) throw Failure.field('leadId', 'lead_not_found');
    if (!countryById(countryId) || isProhibited(countryId, store.state.configuration))
      throw Failure.field('countryId', 'country_id_prohibited');
    if (!isGoodPassword(client.password)) throw Failure.field('password', 'invalid_value');
    codes.use('sign-up', [lead.phone]);
    store.state.leads = store.state.leads.filter((each) => each !== lead);
    clients.add(client);
    notifier.notify(client.id, {
      source: 'Welcome',
      content: 'Welcome to QRV. Messages about your money and trades arrive here.',
      link: '/trading-accounts',
    });
    return { accountId: client.id };
  };

  routes.device('POST', '/api/personal/v3/registration', (call) => register(call, true));
  routes.device('POST', '/api/personal/v1/registration', (call) => register(call, false));
}

function newClient(body: Fields, now: number): Client {
  const countryId = body.integer('countryId');
  return {
    id: randomUUID(),
    email: normalEmail(body.text('email')),
    phone: body.text('phone').replace(/\D/g, ''),
    phoneCode: body.text('phoneCode'),
    firstName: body.text('firstName'),
    lastName: body.text('lastName'),
    password: body.text('password'),
    countryId,
    residenceCountryId: body.maybe('countryOfResidenceId', body.integer) ?? countryId,
    citizenshipCountryId: body.maybe('countryOfCitizenshipId', body.integer) ?? countryId,
    isSigned: false,
    statusNumber: 0,
    bankCardStatus: 0,
    inspectionType: 1,
    registered: now,
    avatarId: null,
    wallet: null,
    destinations: [],
    interest: false,
    deletionRequested: false,
    livenessFailed: false,
    documents: [],
    opened: {},
  };
}
