import type { InternationalPhone, PhoneNumberValue, TypedPhone } from './phone';

/** Groups the digits as the country writes them. */
export type FormatPhone = (typed: TypedPhone, phoneCode: string) => TypedPhone;

/** The rules of all countries are heavy: a form that has a phone field fetches them when it opens. */
export const loadPhoneFormat = (): Promise<FormatPhone> => import('./phoneRules').then((module) => module.formatPhone);

/** The number as it is called from abroad; none when no number of its country looks like that. */
export const internationalPhone = (value: PhoneNumberValue): Promise<InternationalPhone | undefined> =>
  import('./phoneRules').then((module) => module.internationalPhone(value));

/** A number with its country's code in groups, as people read it. */
export const readablePhone = (text: string): Promise<string> => import('./phoneRules').then((module) => module.readablePhone(text));
