import { Big } from 'big.js';
import { type AccountType, type Trade, type TradingAccount, tradeState, tradeType } from './accounts';
import type { Quote } from './feed';
import { closingPrice, profitOf } from './figures';
import type { Instrument } from './instruments';
import { inUsd, type Rate } from './rates';

const hourMs = 3_600_000;
const dayMs = 24 * hourMs;
const zero = new Big(0);

type Row = readonly [
  id: string,
  number: string,
  clientId: string,
  type: AccountType,
  leverage: number,
  balance: string,
  closedTrades: number,
  currency?: string,
];

const alex = '11111111-1111-4111-8111-111111111111';
const omar = '33333333-3333-4333-8333-333333333333';
const lena = '44444444-4444-4444-8444-444444444444';
const jonas = '55555555-5555-4555-8555-555555555555';

const rows: readonly Row[] = [
  ['1001', '500001', alex, 'ecn', 200, '2500.00', 24],
  ['2001', '700001', alex, 'ecn', 100, '10000.00', 12],
  ['1003', '500003', omar, 'stp', 100, '0.00', 0],
  ['2003', '700003', omar, 'stp', 100, '5000.00', 0],
  ['1004', '500004', lena, 'ecn', 200, '800.00', 6],
  ['1005', '500005', lena, 'pro', 200, '120.00', 0],
  ['1006', '500006', lena, 'mini', 100, '450.00', 0],
  ['1007', '500007', lena, 'cent', 200, '5000.00', 0],
  ['2004', '700004', lena, 'ecn', 100, '10000.00', 0],
  ['1008', '500008', jonas, 'ecn', 200, '3000.00', 0, 'EUR'],
  ['1009', '500009', jonas, 'stp', 100, '250000', 0, 'JPY'],
  ['2005', '700005', jonas, 'ecn', 100, '10000.00', 0, 'EUR'],
];

const tradedNames = ['EURUSD', 'GBPUSD', 'USDJPY', 'XAUUSD', 'US500', 'BTCUSD'] as const;

type MovementKind = 'deposit' | 'withdrawal' | 'transfer' | 'bonus' | 'rebate';

/** A money movement before the start. */
export interface SeedMovement {
  readonly id: string;
  readonly accountId: string;
  readonly kind: MovementKind;
  /** Unsigned; transfers came from the e-wallet. */
  readonly amount: Big;
  readonly status: number;
  /** Milliseconds since 1970. */
  readonly time: number;
}

/** Numbered from the newest, three days apart. The first deposit is not listed; it is computed so that the balance matches. */
const movements: readonly (readonly [numbers: readonly number[], kind: MovementKind, amount: string, status: number])[] = [
  [[1], 'withdrawal', '100.00', 9],
  [[2, 6, 10, 14, 18, 22], 'deposit', '200.00', 2],
  [[3], 'withdrawal', '50.00', 7],
  [[4, 12, 20], 'transfer', '75.00', 2],
  [[5], 'deposit', '300.00', 4],
  [[7, 15], 'withdrawal', '120.00', 2],
  [[8], 'bonus', '25.00', 2],
  [[9], 'withdrawal', '500.00', 5],
  [[11], 'rebate', '3.40', 2],
  [[13], 'deposit', '150.00', 6],
  [[16, 17, 19, 21, 23], 'deposit', '100.00', 2],
];
const firstDepositCount = 24;
const firstDepositDays = 80;

/** For each account: the number of movements besides its first deposit, and the id of its newest. */
const movementsOf: Readonly<Record<string, readonly [upTo: number, firstId: number]>> = {
  1001: [23, 1],
  1004: [6, 31],
  1003: [0, 41],
  1005: [0, 42],
  1006: [0, 43],
  1007: [0, 44],
  1008: [0, 45],
  1009: [0, 46],
};

/** Withdrawals are debited when requested and refunded when they fail; everything else counts once it is done. */
function booked({ kind, amount, status }: Pick<SeedMovement, 'kind' | 'amount' | 'status'>): Big {
  if (kind === 'withdrawal') return [5, 6, 10].includes(status) ? zero : amount.neg();
  return status === 2 ? amount : zero;
}

/** Accounts with another currency and balance than usual, by id. */
export type ChangedAccounts = Readonly<Record<string, { readonly currency: string; readonly balance: string }>>;

interface SeedMarket {
  readonly accounts: ChangedAccounts;
  instrument(code: string): Instrument;
  quoteAt(instrument: Instrument, time: number): Quote;
  rateAt(from: string, to: string, time: number): Rate;
  nextId(): number;
}

interface SeedWorld {
  readonly accounts: TradingAccount[];
  readonly movements: SeedMovement[];
}

export function seedWorld(market: SeedMarket, now: number): SeedWorld {
  const today = Math.floor(now / dayMs) * dayMs;
  const world: SeedWorld = { accounts: [], movements: [] };
  for (const [id, number, clientId, type, leverage, usualBalance, closedTrades, usualCurrency = 'USD'] of rows) {
    const { currency, balance } = market.accounts[id] ?? { currency: usualCurrency, balance: usualBalance };
    const live = id.startsWith('1');
    const closed = Array.from({ length: closedTrades }, (_, i) => closedTrade(market, today, i));
    const moved = live ? pastMovements(id, today) : [];
    const others = [...closed.map(({ profit }) => profit), ...moved.map(booked)];
    const first = others.reduce((rest, amount) => rest.minus(amount), new Big(balance));
    const firstTime = today - firstDepositDays * dayMs + 9 * hourMs;
    if (live && first.gt(0)) {
      const movementId = `tx-${(movementsOf[id]?.[1] ?? 0) + moved.length}`;
      moved.push({ id: movementId, accountId: id, kind: 'deposit', amount: first, status: 2, time: firstTime });
    }
    const records = live
      ? moved.filter((each) => !booked(each).eq(0)).map((each) => moneyRecord(market.nextId(), booked(each), each.kind, each.time))
      : [moneyRecord(market.nextId(), first, 'deposit', firstTime)];
    world.movements.push(...moved);
    world.accounts.push({
      ...accountBase({ id, number, clientId, live, type, leverage, currency }),
      enabled: id !== '1005',
      readOnly: id === '1006',
      isPrimary: ['1001', '1004', '1008'].includes(id),
      balance: new Big(balance),
      open: openAtStart(market, id, now, today),
      ended: [...records, ...closed].sort((a, b) => (a.closedAt ?? 0) - (b.closedAt ?? 0)),
    });
  }
  return world;
}

export function accountBase(
  given: Pick<TradingAccount, 'id' | 'number' | 'clientId' | 'live' | 'type' | 'leverage' | 'currency'>,
): TradingAccount {
  return {
    ...given,
    serverId: given.live ? '1' : '2',
    group: `${given.live ? 'live' : 'demo'}-${given.type}-${given.currency.toLowerCase()}`,
    enabled: true,
    readOnly: false,
    isArchived: false,
    isPrimary: false,
    balance: zero,
    open: [],
    ended: [],
  };
}

export function moneyRecord(id: number, amount: Big, comment: string, time: number): Trade {
  return {
    id,
    symbol: '',
    type: tradeType.balance,
    state: tradeState.closed,
    lots: zero,
    price: zero,
    stopLoss: zero,
    takeProfit: zero,
    comment,
    openedAt: time,
    closedAt: time,
    profit: amount,
    rate: inUsd,
  };
}

function pastMovements(accountId: string, today: number): SeedMovement[] {
  const [upTo, firstId] = movementsOf[accountId] ?? [0, 0];
  return movements
    .flatMap(([numbers, kind, amount, status]) => numbers.map((number) => ({ number, kind, amount: new Big(amount), status })))
    .filter(({ number }) => number <= upTo && number < firstDepositCount)
    .sort((a, b) => a.number - b.number)
    .map(({ number, ...rest }) => ({
      ...rest,
      accountId,
      id: `tx-${firstId + number - 1}`,
      time: today - 3 * number * dayMs + 9 * hourMs,
    }));
}

function opened(market: SeedMarket, name: string, type: Trade['type'], lots: string, time: number): Trade {
  const instrument = market.instrument(name);
  const { bid, ask } = market.quoteAt(instrument, time);
  return {
    id: market.nextId(),
    symbol: instrument.name,
    type,
    state: tradeState.open,
    lots: new Big(lots),
    price: type === tradeType.sell ? bid : ask,
    stopLoss: zero,
    takeProfit: zero,
    comment: '',
    openedAt: time,
    profit: zero,
    rate: market.rateAt(instrument.currency, 'USD', time),
  };
}

function closedTrade(market: SeedMarket, today: number, i: number): Trade {
  const day = today - (2 + 3 * i) * dayMs;
  const weekday = new Date(day).getUTCDay();
  const friday = day - (weekday === 6 ? dayMs : weekday === 0 ? 2 * dayMs : 0);
  const closedAt = friday + 14 * hourMs;
  const name = tradedNames[i % tradedNames.length] ?? tradedNames[0];
  const instrument = market.instrument(name);
  const type = i % 2 === 0 ? tradeType.buy : tradeType.sell;
  const trade = opened(market, name, type, `0.0${1 + (i % 5)}`, friday + 10 * hourMs);
  const closePrice = closingPrice(trade, market.quoteAt(instrument, closedAt));
  const profit = profitOf(trade, closePrice, instrument, market.rateAt(instrument.currency, 'USD', closedAt));
  return { ...trade, state: tradeState.closed, closedAt, closePrice, profit };
}

function openAtStart(market: SeedMarket, accountId: string, now: number, today: number): Trade[] {
  if (accountId === '1006')
    return [opened(market, 'EURUSD', tradeType.buy, '0.05', today), opened(market, 'GBPUSD', tradeType.sell, '0.05', today)];
  if (accountId !== '2001') return [];
  const limit = opened(market, 'EURUSD', tradeType.buyLimit, '0.1', now);
  return [{ ...limit, price: limit.price.times('0.95').round(5) }];
}
