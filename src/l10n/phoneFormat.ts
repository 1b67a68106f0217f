import type { FormattedPhone, InternationalPhone, PhoneNumberValue, TypedPhone } from './phone';

/** Groups the digits as usual in the country. */
export type FormatPhone = (typed: TypedPhone, phoneCode: string) => FormattedPhone;

/** The rules of all countries are large, so they are loaded when a phone field opens. */
export const loadPhoneFormat = (): Promise<FormatPhone> => import('./phoneRules').then((module) => module.formatPhone);

/** The number in international form; undefined if it is not valid in its country. */
export const internationalPhone = (value: PhoneNumberValue): Promise<InternationalPhone | undefined> =>
  import('./phoneRules').then((module) => module.internationalPhone(value));

/** A number with country code, grouped for display. */
export const readablePhone = (text: string): Promise<string> => import('./phoneRules').then((module) => module.readablePhone(text));
