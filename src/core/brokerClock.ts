const minute = 60_000;

/** By how much the broker's clock is ahead of this device's. */
let ahead = 0;

/** Phones are hours off when somebody sets the time by hand in place of the time zone: what the broker decides by time, the app decides by the broker's. */
export const brokerClock = {
  /** In milliseconds since 1970. A device that is right to the minute keeps its own seconds. */
  now: (): number => Date.now() + ahead,

  /**
   * Learns from an answer when it was written. One that was kept on its way says nothing of the present, nor does one that
   * a phone finds when it wakes up.
   */
  hear(headers: Headers, askedAt: number): void {
    if (headers.has('Age') || Date.now() - askedAt > minute) return;
    const told = Date.parse(headers.get('Date') ?? '');
    if (Math.abs(told - brokerClock.now()) > minute) ahead = told - Date.now();
  },
};
