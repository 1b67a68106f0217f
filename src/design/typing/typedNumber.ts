import { latinDigits } from '../../l10n/latinDigits';
import { decimalMark } from '../../l10n/money';

/**
 * The text of a number field after a change, in Latin digits. A typed character that numbers do not have becomes the decimal mark, as
 * keyboards have many others in its place: without it, "0·5" lots would be 5. Latin letters never have its place.
 */
export function typedNumber({ value }: HTMLInputElement, change: Event): string {
  const text = latinDigits(value);
  const mark = decimalMark();
  const isTyped = (change as InputEvent).data?.length === 1;
  return isTyped && !text.includes(mark) ? text.replace(/(\d)[^\d.,\s'’a-z](?=\d*$)/i, `$1${mark}`) : text;
}
