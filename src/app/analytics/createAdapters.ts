import { fetchOutside } from '../../backend/fetchOutside';
import type { Logger } from '../core/logging/logger';
import type { AnalyticsAdapter } from './analyticsAdapter';
import { StandIn } from './standIn';

const isKey = (value: unknown): value is string => typeof value === 'string' && value !== '';

/** The services that this build tells: the collector of its configuration, and those whose keys it was built with. */
export function createAdapters(
  address: string,
  errorReports: AnalyticsAdapter,
  log: Logger,
): readonly (AnalyticsAdapter | Promise<AnalyticsAdapter>)[] {
  const { VITE_SEGMENT_KEY: segmentKey, VITE_AMPLITUDE_KEY: amplitudeKey } = import.meta.env;
  const outside = [
    ...(address ? [new StandIn(address, fetchOutside, log)] : []),
    ...(isKey(segmentKey) ? [import('./vendors/segment').then(({ createSegment }) => createSegment(segmentKey))] : []),
    ...(isKey(amplitudeKey) ? [import('./vendors/amplitude').then(({ createAmplitude }) => createAmplitude(amplitudeKey))] : []),
  ];
  return outside.length > 0 ? [...outside, errorReports] : [];
}
