import { initializeAnalytics, logEvent, setUserId } from '@firebase/analytics';
import { initializeApp } from '@firebase/app';
import type { AnalyticsAdapter } from './analyticsAdapter';

/** Addresses are not sent: they can contain phone numbers and tickets. */
const nowhere = { page_location: location.origin, page_referrer: '', page_title: '' };

/** App statistics. The package loads a script from the service, which the Content-Security-Policy of the host has to allow. */
export function createFirebase(configuration: string): AnalyticsAdapter {
  const app = initializeApp(JSON.parse(configuration));
  const client = initializeAnalytics(app, { config: { send_page_view: false, allow_google_signals: false, ...nowhere } });
  return {
    name: 'FirebaseService',
    identify: ({ id }) => setUserId(client, id),
    event({ name, parameters }) {
      if (name.startsWith('firebase_')) throw new Error('Prefix "firebase_" is reserved and cannot be used.');
      logEvent(client, name, parameters);
    },
    forget: () => setUserId(client, null),
  };
}
