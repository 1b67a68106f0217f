/** Besides the codes, and signs such as `$`, these are written in the app's languages. */
const currencies: ReadonlySet<string> = new Set([...Intl.supportedValuesOf('currency'), 'Rp', 'RM', 'TL']);
const sign = String.raw`\p{Sc}|元|원|บาท|đ(?!\p{L})|د\.إ`;

const number = /\p{Nd}+(?:[.,٫٬'’\u00a0\u202f]\p{Nd}+)*/gu;
/** `EUR/USD` and `EURUSD` are instruments, and what is next to them is a price or a volume. */
const before = new RegExp(String.raw`(?:(?:^|[^A-Za-z/])([A-Z][A-Za-z]{1,2})|${sign})[\s\p{Cf}]*[+−-]?$`, 'u');
const after = new RegExp(String.raw`^[\s\p{Cf}]*(?:([A-Z][A-Za-z]{1,2})(?![A-Za-z/])|${sign})(?!\p{Nd})`, 'u');

const isCurrency = (match: RegExpExecArray | null): boolean => match !== null && (match[1] === undefined || currencies.has(match[1]));

/** Hides the amounts in a text of the broker. Only numbers next to a currency are meant: those of accounts and orders stay. */
export const maskMoney = (text: string): string =>
  text.replace(number, (found, at: number) =>
    isCurrency(before.exec(text.slice(0, at))) || isCurrency(after.exec(text.slice(at + found.length))) ? '****' : found,
  );
