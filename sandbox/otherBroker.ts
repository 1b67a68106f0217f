import { Big } from 'big.js';
import { type Instrument, instruments } from './market/instruments';
import type { ChangedAccounts } from './market/seed';

/** What brokers do differently without breaking the contract. */
export interface Broker {
  readonly instruments: readonly Instrument[];
  readonly accounts: ChangedAccounts;
  /** Changes the body of a response. */
  readonly answer: (body: unknown) => unknown;
}

const optional = new Set([
  ...['baseSymbolName', 'iconUrl', 'categoryId', 'marginPerLot', 'commission', 'typicalSpread', 'tradingSessions', 'symbolCount'],
  ...['tradingAccountTypeName', 'serverName', 'serverTypeName', 'isPrimary', 'accountCurrency', 'defaultPaymentCurrency', 'recommended'],
]);
const servers: Readonly<Record<string, string>> = { 1: 'real-3', 2: 'demo-7' };
/** Comes without the currency of its prices. */
const unpriced = 'NIKKEI';

const nameOf = ({ code, category }: Instrument): string =>
  code === 'JAPAN225' ? unpriced : category.name === 'forex' ? `${code}.r` : code;

/** Instruments like the usual ones of these codes, with the given changes. */
const like = (changes: Readonly<Record<string, Partial<Instrument>>>): Instrument[] =>
  instruments.flatMap((instrument) => {
    const change = changes[instrument.code];
    return change ? [{ ...instrument, ...change }] : [];
  });

const own = like({
  // Costs less than a thousandth of a cent.
  LTCUSD: {
    ...{ id: 61, name: 'ANTUSD', code: 'ANTUSD', description: 'Ant vs US Dollar' },
    ...{ base: 0.0000109, digits: 8, tick: new Big('1e-8'), spread: 3 },
  },
  // A future whose price rests until a test moves it, with ticks larger than its last digit, and low leverage.
  US500: {
    ...{ id: 62, name: 'ES#H', code: 'ES#H', description: 'S&P 500 Future' },
    ...{ base: 5200.25, vol: 0, tick: new Big('0.25'), spread: 1, contract: new Big(50), leverage: 20 },
  },
  USDCHF: {
    ...{ id: 63, name: 'USDKWD.r', code: 'USDKWD', description: 'US Dollar vs Kuwaiti Dinar' },
    ...{ base: 0.3075, currency: 'KWD' },
  },
});

/** Names instruments and trading servers its own way, takes a commission, and sends hardly any optional fields. */
export const otherBroker: Broker = {
  instruments: [...instruments.map((instrument) => ({ ...instrument, name: nameOf(instrument) })), ...own].map((instrument) => ({
    ...instrument,
    charges: { ...instrument.charges, opening: new Big(-10) },
  })),
  accounts: { 1008: { currency: 'KWD', balance: '1500.125' } },
  answer: (body) =>
    JSON.parse(
      JSON.stringify(body, function change(this: { symbolName?: unknown }, key: string, value: unknown) {
        if (optional.has(key) || (key === 'currency' && this.symbolName === unpriced)) return undefined;
        return key === 'serverId' ? (servers[String(value)] ?? value) : value;
      }),
    ),
};
