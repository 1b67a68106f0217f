const passing = new Set([408, 419, 429, 499, 502, 503, 504]);

/** Whether the same call may do better a little later. */
export const isPassing = (status: number | undefined): boolean => status !== undefined && passing.has(status);
