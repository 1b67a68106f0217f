import { Failure } from '../http/failure';
import type { Routes } from '../http/routes';
import type { World } from '../world';

export function pushRoutes(routes: Routes, { pushes }: World): void {
  const known = (token: string) => {
    const found = pushes.find(token);
    if (!found) throw new Failure(404);
    return found;
  };

  routes.open('POST', '/outside/push/tokens', ({ body }) => {
    body.oneOf('transport', ['Pushy', 'Firebase']);
    return { token: pushes.register(body.text('serialNumber')) };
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
