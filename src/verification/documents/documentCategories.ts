/** What documents prove, by the broker's numbers. */
export const identity = 1;
export const bankCard = 2;
