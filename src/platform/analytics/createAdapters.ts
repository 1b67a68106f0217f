import { fetchOutside } from '../../backend/http/fetchOutside';
import type { Logger } from '../../core/log/logger';
import type { AnalyticsAdapter } from './analyticsAdapter';
import { CollectorAdapter } from './collectorAdapter';

/** The configured collector, and the services for which the build has a key. */
export function createAdapters(
  address: string,
  errorReports: AnalyticsAdapter,
  log: Logger,
): readonly (AnalyticsAdapter | Promise<AnalyticsAdapter>)[] {
  // Spelled out, so that the bundler can drop a service without a key.
  const segmentKey: unknown = import.meta.env.VITE_SEGMENT_KEY;
  const amplitudeKey: unknown = import.meta.env.VITE_AMPLITUDE_KEY;
  const firebaseConfiguration: unknown = import.meta.env.VITE_FIREBASE_CONFIG;
  const outside = [
    ...(address ? [new CollectorAdapter(address, fetchOutside, log)] : []),
    ...(typeof segmentKey === 'string' && segmentKey
      ? [import('./createSegment').then(({ createSegment }) => createSegment(segmentKey))]
      : []),
    ...(typeof amplitudeKey === 'string' && amplitudeKey
      ? [import('./createAmplitude').then(({ createAmplitude }) => createAmplitude(amplitudeKey))]
      : []),
    ...(typeof firebaseConfiguration === 'string' && firebaseConfiguration
      ? [import('./createFirebase').then(({ createFirebase }) => createFirebase(firebaseConfiguration))]
      : []),
  ];
  return outside.length > 0 ? [...outside, errorReports] : [];
}
