import { fetchOutside } from '../../backend/http/fetchOutside';
import { appVersion, buildVersion } from '../../core/application';
import { type ErrorReport, ErrorReports } from './errorReports';

const release = `${appVersion}+${buildVersion}`;

function sendTo(address: string): (report: ErrorReport) => void {
  const headers = { 'Content-Type': 'application/json' };
  return (report) => {
    fetchOutside(address, { method: 'POST', headers, body: JSON.stringify(report), keepalive: true })
      .then((response) => response.text())
      // A report about a lost report would never end.
      .catch(() => undefined);
  };
}

/** Every failure goes to the collector of the configuration; of a build with a key of its own, one of four to the outside service. */
export function createErrorReports(address: string): ErrorReports {
  const dsn: unknown = import.meta.env.VITE_SENTRY_DSN;
  if (typeof dsn !== 'string' || !dsn) return new ErrorReports({ send: address ? sendTo(address) : () => undefined, share: 1 });
  const sentry = import('./createSentry').then(({ createSentry }) => createSentry(dsn, release));
  return new ErrorReports({ send: (report) => sentry.then((send) => send(report)).catch(() => undefined), share: 0.25 });
}
