/** A pause that is up to half as long again: what all users of a broker do for the same reason must not happen in step. */
export const jitter = (milliseconds: number): number => milliseconds * (1 + Math.random() / 2);
