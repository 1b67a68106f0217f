import type { Fault } from '../faults';

/** A fault fits when each of these keys is missing in it or has this value. */
export const faultFits =
  (asked: Readonly<Record<string, string | undefined>>) =>
  (fault: Fault): boolean =>
    Object.entries(asked).every(([key, value]) => fault[key] === undefined || String(fault[key]) === value);
