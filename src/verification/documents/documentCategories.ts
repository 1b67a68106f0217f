/** What documents prove, as the broker numbers it. */
export const identity = 1;
export const bankCard = 2;
export const address = 3;
