import type { Client } from '../clients/state';
import type { Call, Routes } from '../http/routes';
import { addOldDocuments } from '../rest/documents';
import type { World } from '../world';
import { missing } from './missing';

/** Changes clients, their money movements, notifications and tokens. */
export function clientSwitches(routes: Routes, { clients, money, notifier, sessions, verification }: World): void {
  const client = (call: Call): Client => clients.byId(call.parameter('id')) ?? missing('client');

  routes.open('POST', '/sandbox/clients/:id', (call) => {
    const { body } = call;
    const changed = client(call);
    const isSigned = body.maybe('isSigned', body.flag);
    const inspectionType = body.maybe('inspectionType', () => body.oneOf('inspectionType', [0, 1]));
    const status = body.maybe('statusNumber', () => body.oneOf('statusNumber', [0, 1, 2, 3, 4]));
    const card = body.maybe('bankCardStatus', () => body.oneOf('bankCardStatus', [0, 1, 2, 3]));
    changed.residenceCountryId = body.maybe('residenceCountryId', body.integer) ?? changed.residenceCountryId;
    if (isSigned !== undefined) changed.isSigned = isSigned;
    if (inspectionType !== undefined) changed.inspectionType = inspectionType;
    if (status !== undefined) verification.set(changed, 'statusNumber', status);
    if (card !== undefined) verification.set(changed, 'bankCardStatus', card);
    const expired = body.maybe('expired', () => body.oneOf('expired', ['identity', 'card']));
    if (expired) addOldDocuments(changed, expired);
    if (expired === 'identity') verification.set(changed, 'statusNumber', 0);
    // Without payment details there is nowhere to withdraw to.
    if (card === 0 || expired === 'card') changed.destinations = [];
  });

  routes.open('POST', '/sandbox/movements/:id', (call) => {
    const movement = money.find(call.parameter('id')) ?? missing('movement');
    money.order(movement, call.body.oneOf('status', [0, 1, 2, 4, 5, 6, 7, 8, 9, 10]));
    money.settle();
  });

  routes.open('POST', '/sandbox/notifications', ({ body }) => {
    const { id } = clients.byId(body.text('clientId')) ?? missing('client');
    notifier.notify(id, { source: body.text('source'), content: body.text('content'), link: body.maybe('link', body.text) });
  });

  routes.open('POST', '/sandbox/tokens/expire', ({ body }) =>
    sessions.expire(body.maybe('clientId', body.text), body.maybe('refresh', body.flag) ?? false),
  );
}
