import { AnalyticsBrowser, type InitOptions } from '@segment/analytics-next';
import type { AnalyticsAdapter, Installation } from './analyticsAdapter';

const quiet: InitOptions = { disableClientPersistence: true, initialPageview: false, useQueryString: false };

/** Addresses are not sent: they can contain phone numbers and tickets. */
const nowhere = { path: '', referrer: '', search: '', title: '', url: '' };

/** Event collector. Its settings are part of the build, so that it loads no external script. */
export function createSegment(key: string): AnalyticsAdapter {
  const client = AnalyticsBrowser.load({ writeKey: key, cdnSettings: { integrations: { 'Segment.io': { apiKey: key } } } }, quiet);
  let installation: Installation | undefined;
  const options = () => ({
    context: { device: { advertisingId: '00000000-0000-0000-0000-000000000000' }, page: nowhere },
    integrations: { AppsFlyer: { appsFlyerId: installation?.installId ?? '' } },
  });
  const nobody = async (): Promise<void> => void (await client.setAnonymousId(installation?.anonymousId));
  return {
    name: 'Segment',
    async start(present) {
      installation = present;
      await nobody();
    },
    async identify(traits) {
      await client.identify(traits.id, traits, options());
    },
    async event({ name, parameters, time }) {
      await client.track(name, parameters, { ...options(), timestamp: time });
    },
    async forget() {
      await client.reset();
      await nobody();
    },
  };
}
