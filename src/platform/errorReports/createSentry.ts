import { BrowserClient, defaultStackParser, makeFetchTransport, Scope } from '@sentry/browser';
import type { ErrorReport } from './errorReports';

/** Sends errors to an external service. Its automatic monitoring is switched off. */
export function createSentry(dsn: string, release: string): (report: ErrorReport) => void {
  const client = new BrowserClient({
    dsn,
    release,
    environment: 'release',
    transport: makeFetchTransport,
    stackParser: defaultStackParser,
    integrations: [],
  });
  const scope = new Scope();
  scope.setClient(client);
  client.init();
  return ({ errorId, time, tag, message, stack, requestId, userId }) => {
    scope.captureEvent({
      event_id: errorId.replaceAll('-', ''),
      timestamp: time.getTime() / 1000,
      level: 'error',
      tags: { tag, ...(requestId ? { requestId } : {}) },
      ...(userId ? { user: { id: userId } } : {}),
      exception: { values: [{ type: tag || 'Error', value: message, stacktrace: { frames: defaultStackParser(stack) } }] },
    });
  };
}
