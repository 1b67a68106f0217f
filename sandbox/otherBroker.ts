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
  ...['baseSymbolName', 'iconUrl', 'categoryId', 'sortOrder', 'marginPerLot', 'commission', 'typicalSpread', 'tradingSessions'],
  ...['serverName', 'isPrimary', 'accountCurrency', 'defaultPaymentCurrency', 'recommended'],
]);
const servers: Readonly<Record<string, string>> = { 1: 'real-3', 2: 'demo-7' };
/** Comes without the currency of its prices. */
const unpriced = 'NIKKEI';

const nameOf = ({ code, category }: Instrument): string =>
  code === 'JAPAN225' ? unpriced : category.name === 'forex' ? `${code}.r` : code;

const [coin] = instruments.filter(({ code }) => code === 'LTCUSD');
/** Costs less than a thousandth of a cent. */
const cheapCoin = coin && {
  ...coin,
  id: 61,
  name: 'ANTUSD',
  code: 'ANTUSD',
  description: 'Ant vs US Dollar',
  base: 0.0000109,
  digits: 8,
  tick: new Big('1e-8'),
  spread: 3,
};

/** Names instruments and trading servers its own way, and sends no optional fields. */
export const otherBroker: Broker = {
  instruments: [...instruments.map((instrument) => ({ ...instrument, name: nameOf(instrument) })), ...(cheapCoin ? [cheapCoin] : [])],
  accounts: { 1009: { currency: 'KWD', balance: '1500.125' } },
  answer: (body) =>
    JSON.parse(
      JSON.stringify(body, function change(this: { symbolName?: unknown }, key: string, value: unknown) {
        if (optional.has(key) || (key === 'currency' && this.symbolName === unpriced)) return undefined;
        return key === 'serverId' ? (servers[String(value)] ?? value) : value;
      }),
    ),
};
