import type { Fault } from '../faults';

/** Matches a fault when each of these keys is missing in it or equal. */
export const faultFits =
  (asked: Readonly<Record<string, string | undefined>>) =>
  (fault: Fault): boolean =>
    Object.entries(asked).every(([key, value]) => fault[key] === undefined || String(fault[key]) === value);
