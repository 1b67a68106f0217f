import { createInstance, Identify, Types } from '@amplitude/analytics-browser';
import { MemoryStorage } from '@amplitude/analytics-core';
import type { AnalyticsAdapter } from './analyticsAdapter';

/** Product analytics. It hears what the app tells it and collects nothing by itself, nor keeps anything on the device. */
export function createAmplitude(key: string): AnalyticsAdapter {
  const client = createInstance();
  return {
    name: 'AmplitudeAnalyticsProvider',
    async start({ anonymousId }) {
      const storageProvider = new MemoryStorage<Types.Event[]>();
      const quiet = { autocapture: false, fetchRemoteConfig: false, identityStorage: 'none', logLevel: Types.LogLevel.None } as const;
      await client.init(key, undefined, { ...quiet, deviceId: anonymousId, storageProvider }).promise;
    },
    identify({ id, ...traits }) {
      const change = new Identify();
      for (const [name, value] of Object.entries(traits)) change.set(name, value);
      client.setUserId(id);
      client.identify(change);
    },
    event({ name, parameters, time }) {
      client.track(name, parameters, { time: time.getTime() });
    },
    forget() {
      client.setUserId(undefined);
    },
  };
}
