import type { IconName } from '../../design/icons/Icon';

/** Background colours of letters. */
const letterTones = ['blue', 'violet', 'teal', 'amber', 'green', 'navy'] as const;
type Tone = (typeof letterTones)[number] | 'silver' | 'black';

interface SymbolPicture {
  /** One country for an index, two for a pair of currencies. */
  readonly flags?: readonly string[];
  readonly letters?: string;
  readonly icon?: IconName;
  readonly tone?: Tone | undefined;
}

/** Country code by currency. */
const currencies: Readonly<Record<string, string>> = {
  AUD: 'AU',
  CAD: 'CA',
  CHF: 'CH',
  CNH: 'CN',
  EUR: 'EU',
  GBP: 'GB',
  HKD: 'HK',
  JPY: 'JP',
  MXN: 'MX',
  NOK: 'NO',
  NZD: 'NZ',
  SEK: 'SE',
  SGD: 'SG',
  TRY: 'TR',
  USD: 'US',
  ZAR: 'ZA',
};

/** Country code by the letters of an index: `GER40`. */
const indices: Readonly<Record<string, string>> = {
  AUS: 'AU',
  EURO: 'EU',
  FRA: 'FR',
  GER: 'DE',
  HK: 'HK',
  JAPAN: 'JP',
  NAS: 'US',
  UK: 'GB',
  US: 'US',
};

const goods: Readonly<Record<string, SymbolPicture>> = {
  XAU: { letters: 'Au', tone: 'amber' },
  XAG: { letters: 'Ag', tone: 'silver' },
  XPT: { letters: 'Pt', tone: 'silver' },
  XPD: { letters: 'Pd', tone: 'silver' },
  COPPER: { letters: 'Cu', tone: 'amber' },
  UKOIL: { icon: 'drop', tone: 'black' },
  USOIL: { icon: 'drop', tone: 'black' },
  NG: { icon: 'flame', tone: 'blue' },
  BTC: { icon: 'bitcoin', tone: 'amber' },
  ETH: { icon: 'ether', tone: 'violet' },
  LTC: { icon: 'litecoin', tone: 'silver' },
  COCOAUS: { icon: 'leaf', tone: 'green' },
  COFFEEAR: { icon: 'leaf', tone: 'green' },
  CORN: { icon: 'leaf', tone: 'green' },
  COTTON: { icon: 'leaf', tone: 'green' },
  SUGARRAW: { icon: 'leaf', tone: 'green' },
};

/** The app's own icon of an instrument; undefined for an unknown one. */
export function symbolPicture(symbol: string): SymbolPicture | undefined {
  // Without a broker's suffix: `EURUSD_i`, `EURUSD.r`.
  const [name = ''] = symbol.split(/[^A-Za-z0-9]/);
  const [base, quoted] = [name.slice(0, 3), name.slice(3)];
  const [from, to] = [currencies[base], currencies[quoted]];
  if (from && to) return { flags: [from, to] };
  const country = indices[/^([A-Z]+)\d+$/.exec(name)?.[1] ?? ''];
  return country ? { flags: [country] } : (goods[name] ?? (to ? goods[base] : undefined));
}

/** First letter, on a colour that depends only on the name. */
export function letterPicture(symbol: string): SymbolPicture {
  const sum = [...symbol].reduce((total, letter) => total + letter.charCodeAt(0), 0);
  return { letters: symbol.charAt(0), tone: letterTones[sum % letterTones.length] };
}
