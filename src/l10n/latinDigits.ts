/** Converts digits and separators of other scripts, character by character, so that the caret keeps its place. */
export const latinDigits = (text: string): string =>
  text
    .replace(/[٠-٩۰-۹๐-๙０-９]/g, (digit) => String(digit.charCodeAt(0) & 15))
    .replace(/[٫．。｡]/g, '.')
    .replace(/[٬،，、､]/g, ',');
