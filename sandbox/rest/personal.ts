import { fullPhone } from '../clients/clients';
import { countryById } from '../clients/countries';
import type { Client } from '../clients/state';
import { isoTime } from '../isoTime';
import type { World } from '../world';
import type { Routes } from './routes';

const statuses = [
  ['Pending', 'pending'],
  ['Processing', 'processing'],
  ['Approved', 'approved'],
  ['Rejected', 'rejected'],
  ['Disabled', 'disabled'],
] as const;

export function personalRoutes(routes: Routes, { market }: World): void {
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
      hasLiveAccount: market.accountsOf(client.id).some((account) => account.live),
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
    return void reply.code(204).send();
  });
}

/** `+44 7*** ***123` */
function maskedPhone(client: Client): string {
  const code = fullPhone({ ...client, phone: '' });
  return `+${code} ${client.phone.slice(0, 1)}*** ***${client.phone.slice(-3)}`;
}
