import { Failure } from '../http/failure';
import type { Call, Routes } from '../http/routes';
import type { World } from '../world';
import { identityPage } from './identityPage';

/** Access tokens of the identity check, and the service that runs it, with its own calls. */
export function identityRoutes(routes: Routes, { inspections }: World): void {
  for (const [path, kind] of [
    ['accounts', 'account'],
    ['selfies', 'selfie'],
  ] as const) {
    routes.user('POST', `/api/sumsub/v1/inspections/${path}`, ({ client, request }) => {
      const started = inspections.start(client, kind, request.body);
      if (!started) throw Failure.field('signature', 'invalid_value');
      return { id: `sdk-${started.inspectionId}`, accessToken: started.token, applicantId: `app-${client.id}` };
    });
  }

  routes.open('GET', '/websdk/websdk.html', ({ reply }) => {
    reply.type('text/html; charset=utf-8').headers(identityPage.headers);
    return identityPage.html;
  });

  const opened = (call: Call) => {
    const inspection = inspections.byToken(call.parameter('accessToken'));
    if (!inspection) throw new Failure(404);
    return inspection;
  };

  routes.open('GET', '/websdk/checks/:accessToken', (call) => ({ kind: opened(call).kind }));

  routes.open('POST', '/websdk/checks/:accessToken', (call) => {
    const inspection = opened(call);
    inspections.finish(call.parameter('accessToken'), inspection, call.body.flag('passed'));
    return { kind: inspection.kind };
  });
}
