import { fetchOutside } from '../../backend/http/fetchOutside';
import { appVersion, buildVersion } from '../../core/application';
import { type ErrorReport, ErrorReports } from './errorReports';

const release = `${appVersion}+${buildVersion}`;

function sendTo(address: string): (report: ErrorReport) => void {
  const headers = { 'Content-Type': 'application/json' };
  return (report) => {
    fetchOutside(address, { method: 'POST', headers, body: JSON.stringify(report), keepalive: true })
      .then((response) => response.text())
      // A failed report must not be reported.
      .catch(() => undefined);
  };
}

/** Without a DSN every error goes to our own collector. With one, 25 % go to the external service instead. */
export function createErrorReports(address: string): ErrorReports {
  const dsn: unknown = import.meta.env.VITE_SENTRY_DSN;
  if (typeof dsn !== 'string' || !dsn) return new ErrorReports({ send: sendTo(address), share: address ? 1 : 0 });
  const sentry = import('./createSentry').then(({ createSentry }) => createSentry(dsn, release));
  return new ErrorReports({ send: (report) => sentry.then((send) => send(report)).catch(() => undefined), share: 0.25 });
}
