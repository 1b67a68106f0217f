import type { PushToken } from '../clients/state';
import { Failure } from '../http/failure';
import type { Fields } from '../http/fields';
import type { Routes } from '../http/routes';
import type { World } from '../world';

/** `null` removes the present one, undefined keeps it. */
function readSubscription(body: Fields, sent: unknown): PushToken['subscription'] | null {
  if (!body.has('subscription')) return (sent as { subscription?: null }).subscription;
  const subscription = body.record('subscription');
  const endpoint = subscription.text('endpoint');
  if (!URL.canParse(endpoint) || new URL(endpoint).protocol !== 'https:') throw Failure.field('endpoint', 'invalid_value');
  const keys = subscription.record('keys');
  return { endpoint, keys: { p256dh: keys.text('p256dh'), auth: keys.text('auth') } };
}

export function pushRoutes(routes: Routes, { pushes, store }: World): void {
  const known = (token: string) => {
    const found = pushes.find(token);
    if (!found) throw new Failure(404);
    return found;
  };

  routes.open('GET', '/outside/push/key', () => ({ publicKey: store.state.pushKeys.publicKey }));

  routes.open('POST', '/outside/push/tokens', ({ body, request }) => {
    body.oneOf('transport', ['Pushy', 'Firebase']);
    const subscription = readSubscription(body, request.body);
    const device = pushes.register(body.text('serialNumber'));
    if (subscription) device.subscription = subscription;
    if (subscription === null) delete device.subscription;
    return { token: device.token };
  });

  routes.open('PUT', '/outside/push/tokens/:token', (call) => {
    known(call.parameter('token')).enabled = call.body.flag('enabled');
  });

  routes.open('DELETE', '/outside/push/tokens/:token', (call) => {
    known(call.parameter('token')).dropped = true;
  });

  routes.open('GET', '/outside/push/messages', ({ query, reply }) => {
    const { token } = known(query.text('token'));
    reply.hijack();
    pushes.listen(token, reply.raw);
  });

  routes.open('POST', '/outside/push/messages', ({ body, request }) => {
    body.record('message');
    const { message } = request.body as { message: object };
    if (body.has('token')) pushes.send(known(body.text('token')).token, message);
    else pushes.sendToClient(body.text('userId'), message);
  });
}
