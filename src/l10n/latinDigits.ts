/** Digits and marks of other keyboards, written as the broker reads them: one for each that was typed. */
export const latinDigits = (text: string): string =>
  text
    .replace(/[٠-٩۰-۹０-９]/g, (digit) => String(digit.charCodeAt(0) & 15))
    .replace(/[٫．]/g, '.')
    .replace(/[٬，]/g, ',');
