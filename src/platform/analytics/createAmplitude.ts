import { createInstance, Identify, Types } from '@amplitude/analytics-browser';
import type { AnalyticsAdapter } from './analyticsAdapter';

/** Replaces the package's default storage, which writes to the device. */
function memoryStorage<Value>() {
  const values = new Map<string, Value>();
  return {
    isEnabled: async () => true,
    get: async (key: string) => values.get(key),
    getRaw: async (key: string) => (values.has(key) ? JSON.stringify(values.get(key)) : undefined),
    set: async (key: string, value: Value) => void values.set(key, value),
    remove: async (key: string) => void values.delete(key),
    reset: async () => values.clear(),
  };
}

/** Product analytics. Automatic collection and storage on the device are switched off. */
export function createAmplitude(key: string): AnalyticsAdapter {
  const client = createInstance();
  return {
    name: 'AmplitudeAnalyticsProvider',
    async start({ anonymousId }) {
      const storageProvider = memoryStorage<Types.Event[]>();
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
