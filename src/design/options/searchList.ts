import { groupBy } from '../../core/groupBy';
import { latinDigits } from '../../l10n/latinDigits';

const initial = (text: string): string => (text.trim()[0] ?? '').toUpperCase();

/** As people type it in a hurry: "Đức" is found by "duc", and a Turkish "İ" by the "i" of every keyboard. */
const plain = (text: string): string =>
  latinDigits(text)
    .normalize('NFD')
    .replace(/\p{Mn}/gu, '')
    .toLowerCase()
    .replace(/đ/g, 'd')
    .replace(/ı/g, 'i');

/** Brackets and commas around a word do not hide it: "Korea, Republic of" is found by "republic". */
const words = (text: string): string[] => text.split(' ').map((word) => word.replace(/[(),]/g, ''));

const begins = (text: string, beginning: string): boolean =>
  text.startsWith(beginning) || words(text).some((word) => word.startsWith(beginning));

/** What a search goes by. */
export interface Searched {
  /** Tells apart what reads the same. */
  readonly id?: string | undefined;
  readonly name: string;
  readonly localName?: string | undefined;
  readonly phoneCode?: string | undefined;
  /** What it is called where the searching person lives. */
  readonly ownName?: string | undefined;
}

/** The items a query finds, in their order; those whose name itself begins with it come first. */
export function searchList<Item extends Searched>(items: readonly Item[], text: string): readonly Item[] {
  const query = plain(text.replace(/\+/g, '')).trim();
  if (!query) return items;
  const found = items.filter(
    ({ name, localName, ownName, phoneCode }) =>
      [name, localName, ownName].some((each) => each && begins(plain(each), query)) || phoneCode?.replace(/\D/g, '').startsWith(query),
  );
  const isFirst = ({ name }: Item): boolean => plain(name).startsWith(query);
  return /^\d+$/.test(query) ? found : [...found.filter(isFirst), ...found.filter((item) => !isFirst(item))];
}

export interface Section<Item> {
  readonly letter: string;
  readonly items: readonly Item[];
}

/** Grouped by first letter, in the order in which the letters come. */
export const sectionsOf = <Item extends Searched>(items: readonly Item[]): readonly Section<Item>[] =>
  [...groupBy(items, ({ name }) => initial(name))].map(([letter, members]) => ({ letter, items: members }));
