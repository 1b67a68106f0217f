import { AsYouType, type PhoneNumber, parsePhoneNumberFromString } from 'libphonenumber-js/min';
import {
  codeWithin,
  digitsIn,
  type FormattedPhone,
  type InternationalPhone,
  type PhoneNumberValue,
  phoneValueOf,
  type TypedPhone,
  withoutPhoneCode,
} from './phone';

function possible(digits: string): PhoneNumber | undefined {
  const number = parsePhoneNumberFromString(`+${digits}`);
  return number?.isPossible() ? number : undefined;
}

function countryOfCode(phoneCode: string): string | undefined {
  const typed = new AsYouType();
  typed.input(`+${digitsIn(phoneCode)}`);
  return typed.getCountry();
}

/**
 * A code such as 1-809 ends within the area code, which users type as part of their number. The country may have further area
 * codes, such as 829.
 */
function complete(national: string, phoneCode: string): PhoneNumber | undefined {
  const usual = possible(digitsIn(phoneCode) + national);
  const [country = '', area] = phoneCode.split('-');
  if (usual || !area) return usual;
  const whole = possible(country + national);
  const isOwn = national.startsWith(area) || (whole?.country !== undefined && whole.country === countryOfCode(phoneCode));
  return isOwn ? whole : undefined;
}

export function formatPhone({ text, caret }: TypedPhone, phoneCode: string): FormattedPhone {
  const digits = digitsIn(text);
  if (!digits || !digitsIn(phoneCode)) return { text, caret, phoneCode };
  // Many users type the leading 0 of national calls. The complete number has none.
  const plain = complete(digits, phoneCode)?.number ?? `+${digitsIn(phoneCode)}${digits}`;
  const formatted = withoutPhoneCode(new AsYouType().input(plain), phoneCode);
  const before = digitsIn(formatted).length - digitsIn(text.slice(caret)).length;
  return { text: formatted, caret: placeAfter(before, formatted), phoneCode: codeWithin(plain, phoneCode) };
}

/** Right after the digit, so that the next backspace deletes a digit and not a space. */
function placeAfter(digits: number, text: string): number {
  let place = 0;
  for (let left = digits; left > 0 && place < text.length; place++) if (/\d/.test(text[place] ?? '')) left--;
  return place;
}

/** Removes a country code that was typed twice, with or without the prefix for international calls. */
export function internationalPhone({ phoneCode, nationalNumber }: PhoneNumberValue): InternationalPhone | undefined {
  const whole = nationalNumber.replace(/^00/, '');
  const code = digitsIn(phoneCode);
  const number =
    complete(nationalNumber, phoneCode) ?? (whole.startsWith(code) ? complete(whole.slice(code.length), phoneCode) : undefined);
  if (!number) return undefined;
  const national = withoutPhoneCode(number.number, phoneCode);
  return { ...phoneValueOf(national, codeWithin(number.number, phoneCode)), text: number.formatInternational() };
}

/** Groups a number with country code. Other texts are returned unchanged. */
export const readablePhone = (text: string): string => parsePhoneNumberFromString(text)?.formatInternational() ?? text;
