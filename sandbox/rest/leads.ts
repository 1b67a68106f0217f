import { digitsOf, normalEmail } from '../clients/clients';
import type { Lead } from '../clients/state';
import { Failure } from '../http/failure';
import type { Call, Routes } from '../http/routes';
import type { World } from '../world';

export function leadRoutes(routes: Routes, { codes, limits, store }: World): void {
  const named = (call: Call): Lead => {
    const lead = store.state.leads.find(({ id }) => id === call.parameter('leadId'));
    if (!lead) throw new Failure(404);
    return lead;
  };

  routes.device('POST', '/api/leads/v1/items', ({ body }) => {
    const phone = digitsOf(body.text('phoneCode') + body.text('phone'));
    if (limits.codes.reached(phone)) throw Failure.code('request_rate_limit');
    limits.codes.count(phone);
    codes.send('sign-up', [phone]);
    const lead: Lead = { id: `lead-${store.next('lead')}`, phone, email: normalEmail(body.text('email')) };
    store.state.leads.push(lead);
    return { leadId: lead.id };
  });

  // Once: a repeated wrong code must not count twice.
  routes.deviceOnce('POST', '/api/leads/v1/items/:leadId/verify', (call) => {
    const lead = named(call);
    const code = call.body.text('code');
    if (lead.verifiedCode === code) return;
    if (!codes.check('sign-up', [lead.phone], code)) throw Failure.field('code', 'wrong_verification_code');
    codes.use('sign-up', [lead.phone]);
    lead.verifiedCode = code;
  });

  routes.device('PUT', '/api/leads/v1/items/:leadId', (call) => {
    named(call);
    call.body.text('firstName');
    call.body.text('lastName');
  });
}
