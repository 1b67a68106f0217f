import { fetchCode } from '../core/async/fetchCode';
import type { FormattedPhone, InternationalPhone, PhoneNumberValue, TypedPhone } from './phone';

/** Groups the digits as usual in the country. */
export type FormatPhone = (typed: TypedPhone, phoneCode: string) => FormattedPhone;

/** The rules of all countries are large, so they are loaded when a phone field opens. */
const loadRules = () => fetchCode(() => import('./phoneRules'));

export const loadPhoneFormat = (): Promise<FormatPhone> => loadRules().then((rules) => rules.formatPhone);

/** The number in international form; undefined if it is not valid in its country. */
export const internationalPhone = (value: PhoneNumberValue): Promise<InternationalPhone | undefined> =>
  loadRules().then((rules) => rules.internationalPhone(value));

/** A number with country code, grouped for display. */
export const readablePhone = (text: string): Promise<string> => loadRules().then((rules) => rules.readablePhone(text));
