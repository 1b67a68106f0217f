import { Failure } from '../http/failure';
import type { Call, Routes } from '../http/routes';
import type { World } from '../world';

/** Access tokens of the identity check, and the check's page. */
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

  const opened = (call: Call) => {
    const inspection = inspections.byToken(call.parameter('accessToken'));
    if (!inspection) throw new Failure(404);
    return inspection;
  };

  routes.open('GET', '/outside/identity/:accessToken', (call) => ({ kind: opened(call).kind }));

  routes.open('POST', '/outside/identity/:accessToken/result', (call) => {
    const inspection = opened(call);
    const passed = call.body.flag('passed');
    inspections.finish(call.parameter('accessToken'), inspection, passed);
    return { success: passed, status: passed ? 'Approved' : 'Rejected', errorType: null, errorMsg: null, actionResult: null };
  });
}
