import { expect, it } from 'vitest';
import { countryOfNumber, phoneFault, phoneValueOf, withoutPhoneCode } from './phone';
import { formatPhone, internationalPhone } from './phoneRules';

/** The field's content with `|` for the caret. */
function type(content: string, phoneCode: string): string {
  const { text, caret } = formatPhone({ text: content.replace('|', ''), caret: content.indexOf('|') }, phoneCode);
  return `${text.slice(0, caret)}|${text.slice(caret)}`;
}

it.each([
  ['77009001|', '44', '7700 9001|'],
  ['7700 9|00123', '44', '7700 9|00123'],
  // After the digit, not after the space, so that the next backspace deletes a digit.
  ['7700|900123', '44', '7700| 900123'],
  ['07700900123|', '44', '7700 900123|'],
  ['5551234|', '1-242', '555 1234|'],
  ['2425551234|', '1-242', '555 1234|'],
  ['1481960194|', '44-1481', '960194|'],
  ['0612345678|', '39', '06 1234 5678|'],
  ['|', '44', '|'],
])('%s under +%s becomes %s', (typed, phoneCode, shown) => {
  expect(type(typed, phoneCode)).toBe(shown);
});

it.each([
  ['7700 900123', '44', undefined],
  ['12 34', '44', 'phone_validation_too_short'],
  [' ', '44', 'phone_validation_required'],
  ['7700 900123', '', 'phone_validation_required'],
])('%s under +%s is answered with %s', (typed, phoneCode, fault) => {
  expect(phoneFault(phoneValueOf(typed, phoneCode))).toBe(fault);
});

it('returns digits only, despite hyphens in the country code', () => {
  expect(phoneValueOf('555 12-34', '1-242')).toEqual({ phoneCode: '1-242', nationalNumber: '5551234', fullNumber: '12425551234' });
  expect(withoutPhoneCode('+1 242 555 1234', '1-242')).toBe('555 1234');
  expect(withoutPhoneCode('7700 900123', '44')).toBe('7700 900123');
});

it.each([
  ['+44 7700 900123', 'US', 'GB'],
  ['+1 416 555 0100', 'CA', 'CA'],
  ['+1 242 555 1234', 'GB', 'BS'],
  ['+1 212 555 0100', 'GB', 'US'],
  ['+1 416 555 0100', 'US', 'CA'],
  ['+7 705 123 4567', 'GB', 'KZ'],
  ['+7 495 123 4567', 'GB', 'RU'],
  ['+1', 'BS', 'BS'],
  ['44 7700 900', 'US', 'US'],
  ['+999 1', 'GB', 'GB'],
])('%s typed under %s belongs to %s', (typed, present, owner) => {
  const codes = { GB: '44', CA: '1', US: '1', BS: '1-242', KZ: '7', RU: '7' };
  const countries = Object.entries(codes).map(([shortCode, phoneCode]) => ({ shortCode, phoneCode }));
  const shown = countries.find(({ shortCode }) => shortCode === present);
  expect(countryOfNumber(typed, shown, countries)?.shortCode).toBe(owner);
});

it.each([
  ['07700 900123', '44', '+44 7700 900123'],
  ['44 7700 900123', '44', '+44 7700 900123'],
  ['0044 7700 900123', '44', '+44 7700 900123'],
  ['(242) 555-1234', '1-242', '+1 242 555 1234'],
  ['829 234 5678', '1-809', '+1 829 234 5678'],
  ['212 555 0100', '1-809', undefined],
  ['49 1512 3456789', '44', undefined],
  ['7700', '44', undefined],
])('%s under +%s is called as %s', (typed, phoneCode, called) => {
  expect(internationalPhone(phoneValueOf(typed, phoneCode))?.text).toBe(called);
});
