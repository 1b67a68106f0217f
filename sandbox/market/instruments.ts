import { Big } from 'big.js';

export type CategoryName = 'forex' | 'indices' | 'commodities' | 'soft_commodities' | 'crypto' | 'shares';

interface Category {
  readonly id: number;
  readonly name: CategoryName;
  readonly title: string;
}

export interface Instrument {
  readonly id: number;
  readonly name: string;
  /** The name without a broker's own suffix. */
  readonly code: string;
  readonly description: string;
  readonly category: Category;
  /** Price around which the market moves. */
  readonly base: number;
  readonly digits: number;
  /** The smallest price step. */
  readonly tick: Big;
  /** Usual spread in ticks. */
  readonly spread: number;
  /** Units of one lot. */
  readonly contract: Big;
  readonly lots: { readonly min: Big; readonly max: Big; readonly step: Big };
  readonly leverage: number;
  /** Booked for one lot, in USD: for each night of a bought or a sold trade, and once when it opens. */
  readonly charges: { readonly long: Big; readonly short: Big; readonly opening: Big };
  /** Daily range as a fraction of the price. */
  readonly vol: number;
  /** Currency of its prices. */
  readonly currency: string;
}

type Row = readonly [
  id: number,
  name: string,
  description: string,
  base: number,
  digits: number,
  spread: number,
  contract: number,
  lots: readonly [min: number, max: number, step: number],
  leverage: number,
  vol: number,
];

export const categories: readonly Category[] = [
  { id: 1, name: 'forex', title: 'FOREX' },
  { id: 2, name: 'indices', title: 'Indices' },
  { id: 3, name: 'commodities', title: 'Commodities' },
  { id: 4, name: 'soft_commodities', title: 'Soft Commodities' },
  { id: 5, name: 'crypto', title: 'Crypto' },
  { id: 6, name: 'shares', title: 'Shares' },
];

/** Indices that are not priced in dollars. */
const indexCurrencies: Readonly<Record<string, string>> = {
  GER40: 'EUR',
  UK100: 'GBP',
  FRA40: 'EUR',
  EURO50: 'EUR',
  JAPAN225: 'JPY',
  HK50: 'HKD',
  AUS200: 'AUD',
};

const charges = { long: new Big('-6.1'), short: new Big('2.4'), opening: new Big(0) };

function listed(name: CategoryName, rows: readonly Row[]): Instrument[] {
  return categories
    .filter((category) => category.name === name)
    .flatMap((category) =>
      rows.map(([id, name, description, base, digits, spread, contract, [min, max, step], leverage, vol]) => ({
        id,
        name,
        code: name,
        description,
        category,
        base,
        digits,
        tick: new Big(10).pow(-digits),
        spread,
        contract: new Big(contract),
        lots: { min: new Big(min), max: new Big(max), step: new Big(step) },
        leverage,
        charges,
        vol,
        currency: category.name === 'forex' ? name.slice(3) : (indexCurrencies[name] ?? 'USD'),
      })),
    );
}

export const instruments: readonly Instrument[] = [
  ...listed('forex', [
    [1, 'EURUSD', 'Euro vs US Dollar', 1.085, 5, 12, 100000, [0.01, 50, 0.01], 500, 0.005],
    [2, 'GBPUSD', 'British Pound vs US Dollar', 1.27, 5, 14, 100000, [0.01, 50, 0.01], 500, 0.005],
    [3, 'USDJPY', 'US Dollar vs Japanese Yen', 150, 3, 13, 100000, [0.01, 50, 0.01], 500, 0.005],
    [4, 'AUDUSD', 'Australian Dollar vs US Dollar', 0.66, 5, 13, 100000, [0.01, 50, 0.01], 500, 0.005],
    [5, 'USDCAD', 'US Dollar vs Canadian Dollar', 1.36, 5, 16, 100000, [0.01, 50, 0.01], 500, 0.005],
    [6, 'USDCHF', 'US Dollar vs Swiss Franc', 0.88, 5, 15, 100000, [0.01, 50, 0.01], 500, 0.005],
    [7, 'NZDUSD', 'New Zealand Dollar vs US Dollar', 0.61, 5, 17, 100000, [0.01, 50, 0.01], 500, 0.005],
    [8, 'EURGBP', 'Euro vs British Pound', 0.854, 5, 15, 100000, [0.01, 50, 0.01], 500, 0.005],
    [9, 'EURJPY', 'Euro vs Japanese Yen', 162.75, 3, 18, 100000, [0.01, 50, 0.01], 500, 0.005],
    [10, 'EURCHF', 'Euro vs Swiss Franc', 0.955, 5, 18, 100000, [0.01, 50, 0.01], 500, 0.005],
    [11, 'EURAUD', 'Euro vs Australian Dollar', 1.644, 5, 24, 100000, [0.01, 50, 0.01], 500, 0.005],
    [12, 'EURCAD', 'Euro vs Canadian Dollar', 1.4756, 5, 24, 100000, [0.01, 50, 0.01], 500, 0.005],
    [13, 'GBPJPY', 'British Pound vs Japanese Yen', 190.5, 3, 26, 100000, [0.01, 50, 0.01], 500, 0.005],
    [14, 'GBPCHF', 'Great British Pound vs Swiss Franc', 1.1176, 5, 28, 100000, [0.01, 50, 0.01], 500, 0.005],
    [15, 'GBPAUD', 'British Pound vs Australian Dollar', 1.9242, 5, 32, 100000, [0.01, 50, 0.01], 500, 0.005],
    [16, 'AUDJPY', 'Australian Dollar vs Japanese Yen', 99, 3, 20, 100000, [0.01, 50, 0.01], 500, 0.005],
    [17, 'AUDNZD', 'Australian Dollar vs New Zealand', 1.082, 5, 26, 100000, [0.01, 50, 0.01], 500, 0.005],
    [18, 'CADJPY', 'Canadian Dollar vs Japanese Yen', 110.3, 3, 22, 100000, [0.01, 50, 0.01], 500, 0.005],
    [19, 'CHFJPY', 'Swiss Franc vs Japanese Yen', 170.45, 3, 26, 100000, [0.01, 50, 0.01], 500, 0.005],
    [20, 'NZDJPY', 'New Zealand Dollar vs Japanese Yen', 91.5, 3, 24, 100000, [0.01, 50, 0.01], 500, 0.005],
    [21, 'USDSGD', 'US Dollar vs Singapore Dollar', 1.345, 5, 30, 100000, [0.01, 50, 0.01], 100, 0.003],
    [22, 'USDMXN', 'US Dollar vs Mexican Peso', 17.1, 4, 60, 100000, [0.01, 50, 0.01], 50, 0.007],
    [23, 'USDZAR', 'US Dollar vs South African Rand', 18.6, 4, 120, 100000, [0.01, 50, 0.01], 50, 0.009],
  ]),
  ...listed('indices', [
    [24, 'US500', 'S&P 500', 5200, 2, 50, 10, [0.01, 100, 0.01], 100, 0.009],
    [25, 'US30', 'Dow 30', 39000, 1, 30, 1, [0.1, 100, 0.1], 100, 0.009],
    [26, 'NAS100', 'NASDAQ 100', 18200, 1, 20, 1, [0.1, 100, 0.1], 100, 0.009],
    [27, 'GER40', 'DAX 40', 18300, 1, 15, 1, [0.1, 100, 0.1], 100, 0.009],
    [28, 'UK100', 'UK FTSE100 Index', 8100, 1, 15, 1, [0.1, 100, 0.1], 100, 0.009],
    [29, 'FRA40', 'CAC 40', 8000, 1, 15, 1, [0.1, 100, 0.1], 100, 0.009],
    [30, 'EURO50', 'Euro Stoxx 50 Spot Index', 4950, 1, 18, 1, [0.1, 100, 0.1], 100, 0.009],
    [31, 'JAPAN225', 'Japan Nikkei225 Index', 39500, 0, 10, 1, [0.1, 100, 0.1], 100, 0.009],
    [32, 'HK50', 'Hang Seng Index', 17800, 0, 10, 1, [0.1, 100, 0.1], 100, 0.009],
    [33, 'AUS200', 'Australian 200 Index', 7800, 1, 20, 1, [0.1, 100, 0.1], 100, 0.009],
  ]),
  ...listed('commodities', [
    [34, 'XAUUSD', 'Gold vs US Dollar', 2350, 2, 25, 100, [0.01, 50, 0.01], 200, 0.011],
    [35, 'XAGUSD', 'Silver vs US Dollar', 28.5, 3, 20, 5000, [0.01, 50, 0.01], 200, 0.011],
    [36, 'XPTUSD', 'Platinum US Dollar', 960, 2, 300, 100, [0.01, 50, 0.01], 50, 0.011],
    [37, 'UKOIL', 'Brent Oil', 84, 2, 4, 1000, [0.01, 50, 0.01], 100, 0.018],
    [38, 'USOIL', 'WTI Oil', 80, 2, 4, 1000, [0.01, 50, 0.01], 100, 0.018],
    [39, 'NG', 'Natural Gas', 2.3, 3, 6, 10000, [0.01, 50, 0.01], 50, 0.03],
    [40, 'COPPER', 'Copper', 4.5, 4, 30, 25000, [0.01, 50, 0.01], 50, 0.013],
  ]),
  ...listed('soft_commodities', [
    [41, 'COCOAUS', 'US Cocoa - Cash', 8000, 0, 12, 10, [0.1, 20, 0.1], 20, 0.015],
    [42, 'COFFEEAR', 'Coffee Arabica - Cash', 2.2, 4, 25, 37500, [0.1, 20, 0.1], 20, 0.015],
    [43, 'CORN', 'Corn - Cash', 4.45, 4, 50, 5000, [0.1, 20, 0.1], 20, 0.015],
    [44, 'COTTON', 'Cotton - Cash', 0.78, 4, 8, 50000, [0.1, 20, 0.1], 20, 0.015],
    [45, 'SUGARRAW', 'Sugar No. 11 Cash', 0.19, 4, 4, 112000, [0.1, 20, 0.1], 20, 0.015],
  ]),
  ...listed('crypto', [
    [46, 'BTCUSD', 'Bitcoin vs US Dollar', 65000, 1, 300, 1, [0.01, 10, 0.01], 10, 0.025],
    [47, 'ETHUSD', 'Ethereum vs US Dollar', 3400, 2, 200, 1, [0.1, 100, 0.1], 10, 0.025],
    [48, 'LTCUSD', 'Litecoin vs US Dollar', 82, 2, 30, 1, [1, 1000, 1], 10, 0.025],
  ]),
  ...listed('shares', [
    [49, 'AAPL', 'Apple Inc.', 190, 2, 6, 1, [1, 1000, 1], 10, 0.018],
    [50, 'AMZN', 'Amazon.com, Inc.', 182, 2, 6, 1, [1, 1000, 1], 10, 0.018],
    [51, 'BA', 'Boeing Co', 180, 2, 10, 1, [1, 1000, 1], 10, 0.018],
    [52, 'DIS', 'Walt Disney Co.', 104, 2, 6, 1, [1, 1000, 1], 10, 0.018],
    [53, 'GOOG', 'Alphabet Inc. (Google)', 172, 2, 6, 1, [1, 1000, 1], 10, 0.018],
    [54, 'JPM', 'J.P. Morgan Chase & Co.', 200, 2, 8, 1, [1, 1000, 1], 10, 0.018],
    [55, 'KO', 'The Coca-Cola Company', 62, 2, 4, 1, [1, 1000, 1], 10, 0.018],
    [56, 'META', 'Meta Platforms Inc', 490, 2, 14, 1, [1, 1000, 1], 10, 0.018],
    [57, 'MSFT', 'Microsoft Corporation', 420, 2, 10, 1, [1, 1000, 1], 10, 0.018],
    [58, 'NFLX', 'Netflix Inc', 630, 2, 20, 1, [1, 1000, 1], 10, 0.018],
    [59, 'NVDA', 'NVIDIA Corporation', 900, 2, 24, 1, [1, 1000, 1], 10, 0.018],
    [60, 'TSLA', 'Tesla Inc.', 178, 2, 10, 1, [1, 1000, 1], 10, 0.018],
  ]),
];
