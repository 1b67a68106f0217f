import { fullPhone } from '../clients/clients';
import { countryById } from '../clients/countries';
import type { Client } from '../clients/state';
import { Failure } from '../http/failure';
import { escaped } from '../http/html';
import type { Routes } from '../http/routes';
import { isoTime } from '../isoTime';
import type { World } from '../world';
import { isProhibited } from './remoteConfiguration';

const statuses = [
  ['Pending', 'pending'],
  ['Processing', 'processing'],
  ['Approved', 'approved'],
  ['Rejected', 'rejected'],
  ['Disabled', 'disabled'],
] as const;

export function personalRoutes(routes: Routes, { inspections, market, store }: World): void {
  routes.user('GET', '/api/personal/v1/current-extended', ({ client }) => {
    const [status, key] = statuses[client.statusNumber] ?? statuses[0];
    return {
      id: client.id,
      isSigned: client.isSigned,
      countryId: client.countryId,
      residenceCountryId: client.residenceCountryId,
      countryCode: countryById(client.residenceCountryId)?.shortCode ?? null,
      status,
      statusLocalization: { key: `client_status_${key}` },
      statusNumber: client.statusNumber,
      bankCardStatus: client.bankCardStatus,
      inspectionType: client.inspectionType,
      hasLiveAccount: market.ledger.accountsOf(client.id).some((account) => account.live),
      defaultReferralCode: null,
      accountModeId: 1,
      fullName: `${client.firstName} ${client.lastName}`,
      phoneCode: client.phoneCode,
      phone: client.phone,
      maskedPhone: maskedPhone(client),
      email: client.email,
      maskedEmail: client.email.replace(/^(.).*@/, '$1***@'),
      avatarId: client.avatarId,
      registrationDate: isoTime(client.registered),
    };
  });

  routes.user('GET', '/api/personal/v1/wallet', ({ client, reply }) => {
    if (client.wallet !== null) return { id: `w-${client.id.slice(0, 1)}`, balance: client.wallet, currency: 'USD' };
    return reply.code(204).send();
  });

  routes.user('GET', '/api/personal/v1/avatar/:avatarId', (call) => {
    const { avatarId, firstName, lastName } = call.client;
    if (avatarId !== call.parameter('avatarId')) throw new Failure(404);
    call.reply.type('image/svg+xml').header('cache-control', 'private, max-age=31536000, immutable');
    const initials = escaped(firstName.slice(0, 1) + lastName.slice(0, 1));
    return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96" width="96" height="96"><rect width="96" height="96" fill="#1f47cd"/><text x="48" y="60" font-family="sans-serif" font-size="36" fill="#fff" text-anchor="middle">${initials}</text></svg>`;
  });

  routes.user('POST', '/api/personal/v1/account-deletion-request', ({ client }) => {
    if (client.deletionRequested) throw Failure.code('delete_request_already_created');
    client.deletionRequested = true;
  });

  routes.user('PUT', '/api/personal/v1/sign', ({ client, body }) => {
    const [residence, citizenship] = [body.integer('countryOfResidenceId'), body.integer('countryOfCitizenshipId')];
    if (client.isSigned) throw Failure.code('already_signed');
    if (!countryById(residence) || isProhibited(residence, store.state.configuration)) {
      throw Failure.field('countryOfResidenceId', 'country_id_prohibited');
    }
    client.residenceCountryId = residence;
    client.citizenshipCountryId = citizenship;
    client.isSigned = true;
  });

  routes.user('POST', '/api/personal/v1/inspections', ({ client, request }) => {
    if (client.inspectionType === 0) throw Failure.code('requested_verification_not_supported_error_code');
    return inspections.open(client, request.ip).signed;
  });
}

/** `+44 7*** ***123` */
function maskedPhone(client: Client): string {
  const code = fullPhone({ ...client, phone: '' });
  return `+${code} ${client.phone.slice(0, 1)}*** ***${client.phone.slice(-3)}`;
}
