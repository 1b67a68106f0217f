const passing = new Set([408, 419, 429, 499, 502, 503, 504]);

/** Whether the failure is transient, so that the same call may succeed later. */
export const isPassing = (status: number | undefined): boolean => status !== undefined && passing.has(status);
