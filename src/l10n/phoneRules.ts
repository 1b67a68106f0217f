import { AsYouType, parsePhoneNumberFromString } from 'libphonenumber-js/min';
import { digitsIn, type InternationalPhone, type PhoneNumberValue, phoneValueOf, type TypedPhone, withoutPhoneCode } from './phone';

/** Where a country's code ends in its area, as in 1-242, people write that area as a part of their number. */
function complete(national: string, phoneCode: string) {
  const [country = '', area] = phoneCode.split('-');
  const ways = [digitsIn(phoneCode) + national, ...(area && national.startsWith(area) ? [country + national] : [])];
  return ways.map((digits) => parsePhoneNumberFromString(`+${digits}`)).find((each) => each?.isPossible());
}

function grouped(digits: string, phoneCode: string): string {
  // Many type the 0 that only calls within the country need; the complete number does without.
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

/** Right behind the digit, so that the next backspace takes a digit and not a blank. */
function placeAfter(digits: number, text: string): number {
  let place = 0;
  for (let left = digits; left > 0 && place < text.length; place++) if (/\d/.test(text[place] ?? '')) left--;
  return place;
}

/** Some type the country's code once more, with or without the zeros that call abroad: it is meant once. */
export function internationalPhone({ phoneCode, nationalNumber }: PhoneNumberValue): InternationalPhone | undefined {
  const whole = nationalNumber.replace(/^00/, '');
  const code = digitsIn(phoneCode);
  const number =
    complete(nationalNumber, phoneCode) ?? (whole.startsWith(code) ? complete(whole.slice(code.length), phoneCode) : undefined);
  if (!number) return undefined;
  return { ...phoneValueOf(withoutPhoneCode(number.number, phoneCode), phoneCode), text: number.formatInternational() };
}

/** A number with its country's code as people read it; what is none stays as it is. */
export const readablePhone = (text: string): string => parsePhoneNumberFromString(text)?.formatInternational() ?? text;
