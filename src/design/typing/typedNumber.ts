import { latinDigits } from '../../l10n/latinDigits';
import { decimalSeparator } from '../../l10n/money';

/**
 * The text of a number field after a change, in Latin digits. A typed character that numbers do not have becomes the decimal separator, as
 * keyboards have many others in its place: without it, "0·5" lots would be 5. Latin letters never have its place. An input method would
 * write its digits again if they were converted before it has finished.
 */
export function typedNumber({ value }: HTMLInputElement, change: Event): string {
  const { data, isComposing } = change as InputEvent;
  const text = latinDigits(value);
  const separator = decimalSeparator();
  const number =
    data?.length === 1 && !text.includes(separator) ? text.replace(/(\d)[^\d.,\s'’\p{Script=Latin}](?=\d*$)/u, `$1${separator}`) : text;
  return isComposing && number === text ? value : number;
}
