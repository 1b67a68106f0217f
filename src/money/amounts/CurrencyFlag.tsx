import { Flag } from '../../design/icons/Flag';

const currencies = new Set([...Intl.supportedValuesOf('currency'), 'CNH']);

interface Props {
  readonly code: string;
  readonly size: number;
}

/** A currency begins with the letters of its country. Coins and cents have no flag: BTC is not from Bhutan. */
export const CurrencyFlag = ({ code, size }: Props) => currencies.has(code) && <Flag country={code.slice(0, 2)} size={size} />;
