export const digitsIn = (text: string): string => text.replace(/\D/g, '');

/** Value of a phone field. */
export interface PhoneNumberValue {
  /** Country code as the broker writes it, sometimes with a hyphen: `1-242`. */
  readonly phoneCode: string;
  /** Digits only. */
  readonly nationalNumber: string;
  /** Code and number, digits only. Users sign in with it. */
  readonly fullNumber: string;
}

export function phoneValueOf(text: string, phoneCode = ''): PhoneNumberValue {
  const nationalNumber = digitsIn(text);
  return { phoneCode, nationalNumber, fullNumber: digitsIn(phoneCode) + nationalNumber };
}

const shortest = 5;

/** Message key of what is wrong with the number. */
export function phoneFault({ phoneCode, nationalNumber }: PhoneNumberValue) {
  if (!phoneCode || !nationalNumber) return 'phone_validation_required';
  return nationalNumber.length < shortest ? 'phone_validation_too_short' : undefined;
}

/** The part of the code that a number begins with: numbers of another area than 1-809 begin with 1. Empty for foreign numbers. */
export function codeWithin(text: string, phoneCode: string): string {
  const digits = digitsIn(text);
  return [phoneCode, phoneCode.split('-')[0] ?? ''].find((code) => digits.startsWith(digitsIn(code))) ?? '';
}

/** The text after the country code, or the whole text without one. */
export function withoutPhoneCode(text: string, phoneCode: string): string {
  const code = digitsIn(codeWithin(text, phoneCode));
  if (!code) return text;
  let rest = text;
  for (const _ of code) rest = rest.replace(/^\D*\d/, '');
  return rest.replace(/^\D+/, '');
}

const longestCountryCode = 3;

/** Whether a typed `+44` is only its beginning so far. */
export const isCodeBegun = (text: string, phoneCode: string): boolean =>
  text.startsWith('+') && !codeWithin(text, phoneCode) && digitsIn(text).length <= longestCountryCode;

/** Main countries of shared codes. */
export const mainCountries = new Set(['US', 'RU', 'IT', 'GB', 'NO', 'AU', 'MA', 'FI', 'RE', 'GP', 'CW']);

const canada = '1204 1250 1289 1306 1403 1416 1418 1450 1506 1514 1519 1604 1613 1647 1705 1709 1778 1780 1807 1819 1867 1902 1905';
const kazakhstan = '7701 7702 7705 7777';

/** Country code of a number whose first digits distinguish it from others with the same phone code. */
export function countryOfPrefix(digits: string): string | undefined {
  const prefix = digits.slice(0, 4);
  if (prefix.length < 4) return undefined;
  if (canada.includes(prefix)) return 'CA';
  return kazakhstan.includes(prefix) ? 'KZ' : undefined;
}

/**
 * Country of a number with code (`+44 …`): the one that its prefix names, else `present` if possible, else the one with the
 * longest matching code.
 */
export function countryOfNumber<Country extends { readonly phoneCode: string; readonly shortCode: string }>(
  text: string,
  present: Country | undefined,
  countries: readonly Country[],
): Country | undefined {
  const digits = digitsIn(text);
  const isOf = ({ phoneCode }: Country): boolean => phoneCode !== '' && digits.startsWith(digitsIn(phoneCode));
  if (!text.trimStart().startsWith('+')) return present;
  const named = countries.find(({ shortCode }) => shortCode === countryOfPrefix(digits));
  if (named) return named;
  if (present && isOf(present)) return present;
  // `+1` may become the code of several countries.
  if (present && digits !== '' && digits === codeWithin(text, present.phoneCode)) return present;
  const rank = ({ phoneCode, shortCode }: Country): number => phoneCode.length + (mainCountries.has(shortCode) ? 0.5 : 0);
  return countries.filter(isOf).sort((a, b) => rank(b) - rank(a))[0] ?? present;
}

/** Text of a phone field with the caret position. */
export interface TypedPhone {
  readonly text: string;
  readonly caret: number;
}

export interface FormattedPhone extends TypedPhone {
  /** Belongs in front of the text. */
  readonly phoneCode: string;
}

export interface InternationalPhone extends PhoneNumberValue {
  /** Grouped for display. */
  readonly text: string;
}
