import { groupBy } from '../../core/groupBy';
import { latinDigits } from '../../l10n/latinDigits';

/** Without accents, Korean vowels and the vowels that precede a Thai consonant. */
const initial = (text: string): string =>
  (
    text
      .trim()
      .normalize('NFD')
      .replace(/^[เ-ไ]/, '')[0] ?? ''
  ).toUpperCase();

/** Ignores accents, case, brackets and commas: "duc" finds "Đức", and "i" finds a Turkish "İ". */
const plain = (text: string): string =>
  latinDigits(text)
    .replace(/[(),]/g, '')
    .normalize('NFD')
    .replace(/\p{Mn}/gu, '')
    .toLowerCase()
    .replace(/đ/g, 'd')
    .replace(/ı/g, 'i');

/** While a Korean word is typed, the consonant that ends it may begin the next syllable: 댛 becomes 대한. */
const lastConsonant = /[\u11A8-\u11C2\u3131-\u314E]$/;

/** "arab em" finds "United Arab Emirates". */
const hasWords = (text: string, beginning: string): boolean => ` ${text}`.includes(` ${beginning}`);

/** Phone codes are written in many ways: "+1-242", "1 242". */
const digitsOf = (text = ''): string => text.replace(/\D/g, '');

export interface Searched {
  /** Distinguishes items with the same name. */
  readonly id?: string | undefined;
  readonly name: string;
  readonly localName?: string | undefined;
  readonly phoneCode?: string | undefined;
  /** Name in the user's language. */
  readonly ownName?: string | undefined;
}

/** Matching items in their order, those whose name starts with the text first. */
export function searchList<Item extends Searched>(items: readonly Item[], text: string): readonly Item[] {
  const query = plain(text.replace(/\+/g, '')).trim().replace(lastConsonant, '');
  if (!query) return items;
  const code = /^[\d\s()-]+$/.test(query) ? digitsOf(query) : undefined;
  const found = items.filter(
    ({ name, localName, ownName, phoneCode }) =>
      [name, localName, ownName].some((each) => each && hasWords(plain(each), query)) || (code && digitsOf(phoneCode).startsWith(code)),
  );
  const isFirst = ({ name, ownName = '' }: Item): boolean => [name, ownName].some((each) => plain(each).startsWith(query));
  return code ? found : [...found.filter(isFirst), ...found.filter((item) => !isFirst(item))];
}

export interface Section<Item> {
  readonly letter: string;
  readonly items: readonly Item[];
}

/** Groups items by first letter. */
export const sectionsOf = <Item extends Searched>(
  items: readonly Item[],
  letterOf: (item: Item) => string = ({ name }) => name,
): readonly Section<Item>[] =>
  [...groupBy(items, (item) => initial(letterOf(item)))].map(([letter, members]) => ({ letter, items: members }));
