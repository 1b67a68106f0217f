const minute = 60_000;

/** Milliseconds by which the broker's clock is ahead of the device's. */
let ahead = 0;

/** The broker's time. Device clocks are hours off when users set the time by hand instead of the time zone. */
export const brokerClock = {
  /** Milliseconds since 1970. Differences below a minute are ignored. */
  now: (): number => Date.now() + ahead,

  /** Reads the clock from a response. Responses from a cache, or ones that waited while the phone slept, are too old for that. */
  adjust(headers: Headers, askedAt: number): void {
    if (headers.has('Age') || Date.now() - askedAt > minute) return;
    const time = Date.parse(headers.get('Date') ?? '');
    if (Math.abs(time - brokerClock.now()) > minute) ahead = time - Date.now();
  },
};
