import { AsYouType, parsePhoneNumberFromString } from 'libphonenumber-js/min';
import { digitsIn, type InternationalPhone, type PhoneNumberValue, phoneValueOf, type TypedPhone, withoutPhoneCode } from './phone';

/** A code such as 1-242 ends within the area code, which users type as part of their number. */
function complete(national: string, phoneCode: string) {
  const [country = '', area] = phoneCode.split('-');
  const ways = [digitsIn(phoneCode) + national, ...(area && national.startsWith(area) ? [country + national] : [])];
  return ways.map((digits) => parsePhoneNumberFromString(`+${digits}`)).find((each) => each?.isPossible());
}

function grouped(digits: string, phoneCode: string): string {
  // Many users type the leading 0 of national calls. The complete number has none.
  const plain = complete(digits, phoneCode)?.number ?? `+${digitsIn(phoneCode)}${digits}`;
  return withoutPhoneCode(new AsYouType().input(plain), phoneCode);
}

export function formatPhone({ text, caret }: TypedPhone, phoneCode: string): TypedPhone {
  const digits = digitsIn(text);
  if (!digits || !digitsIn(phoneCode)) return { text, caret };
  const formatted = grouped(digits, phoneCode);
  const before = digitsIn(formatted).length - digitsIn(text.slice(caret)).length;
  return { text: formatted, caret: placeAfter(before, formatted) };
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
  return { ...phoneValueOf(withoutPhoneCode(number.number, phoneCode), phoneCode), text: number.formatInternational() };
}

/** Groups a number with country code. Other texts are returned unchanged. */
export const readablePhone = (text: string): string => parsePhoneNumberFromString(text)?.formatInternational() ?? text;
