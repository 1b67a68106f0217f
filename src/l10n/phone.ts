export const digitsIn = (text: string): string => text.replace(/\D/g, '');

/** What a phone field gives to its form. */
export interface PhoneNumberValue {
  /** The country's code as the broker writes it, perhaps with a hyphen: `1-242`. */
  readonly phoneCode: string;
  /** Digits only. */
  readonly nationalNumber: string;
  /** Code and number, digits only: what a client signs in with. */
  readonly fullNumber: string;
}

export function phoneValueOf(text: string, phoneCode = ''): PhoneNumberValue {
  const nationalNumber = digitsIn(text);
  return { phoneCode, nationalNumber, fullNumber: digitsIn(phoneCode) + nationalNumber };
}

const shortest = 5;

/** What is wrong with a typed number, by its message. */
export function phoneFault({ phoneCode, nationalNumber }: PhoneNumberValue) {
  if (!phoneCode || !nationalNumber) return 'phone_validation_required';
  return nationalNumber.length < shortest ? 'phone_validation_too_short' : undefined;
}

/** The text behind a country's code; the whole text when it starts otherwise. */
export function withoutPhoneCode(text: string, phoneCode: string): string {
  const code = digitsIn(phoneCode);
  if (!digitsIn(text).startsWith(code)) return text;
  let rest = text;
  for (const _ of code) rest = rest.replace(/^\D*\d/, '');
  return rest.replace(/^\D+/, '');
}

/** Of countries that share a code, the one that most of its numbers belong to. */
export const mainCountries = new Set(['US', 'RU', 'IT', 'GB', 'NO', 'AU', 'MA', 'FI', 'RE', 'GP', 'CW']);

/** The country of a number written with its code (`+44 …`): the present one if it can be, else the one with the longest code. */
export function countryOfNumber<Country extends { readonly phoneCode: string; readonly shortCode: string }>(
  text: string,
  present: Country | undefined,
  countries: readonly Country[],
): Country | undefined {
  const isOf = ({ phoneCode }: Country): boolean => phoneCode !== '' && digitsIn(text).startsWith(digitsIn(phoneCode));
  if (!text.trimStart().startsWith('+') || (present && isOf(present))) return present;
  const rank = ({ phoneCode, shortCode }: Country): number => phoneCode.length + (mainCountries.has(shortCode) ? 0.5 : 0);
  return countries.filter(isOf).sort((a, b) => rank(b) - rank(a))[0] ?? present;
}

/** The content of a phone field, with the place of its caret. */
export interface TypedPhone {
  readonly text: string;
  readonly caret: number;
}

export interface InternationalPhone extends PhoneNumberValue {
  /** In groups, as people read it. */
  readonly text: string;
}
