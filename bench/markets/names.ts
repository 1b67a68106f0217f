import { symbolNames } from '../common/wanderingPrices';

export const names = symbolNames(60);
