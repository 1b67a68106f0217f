import { symbolNames } from '../common/wanderingPrices';

export const names = symbolNames(40);
export const tradesOfEach = 5;
