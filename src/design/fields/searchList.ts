import { groupBy } from '../../core/groupBy';

const initial = (text: string): string => (text.trim()[0] ?? '').toUpperCase();

/** Brackets and commas around a word do not hide it: "Korea, Republic of" is found by "republic". */
const words = (text: string): string[] =>
  text
    .toLowerCase()
    .split(' ')
    .map((word) => word.replace(/[(),]/g, ''));

const hasWord = (text: string, beginning: string): boolean => words(text).some((word) => word.startsWith(beginning));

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
  const query = text.replace(/\+/g, '').trim().toLowerCase();
  if (!query) return items;
  const found = items.filter(
    ({ name, localName, ownName, phoneCode }) =>
      [name, localName, ownName].some((each) => each && (each.toLowerCase().startsWith(query) || hasWord(each, query))) ||
      phoneCode?.replace(/\D/g, '').startsWith(query),
  );
  const isFirst = ({ name }: Item): boolean => name.toLowerCase().startsWith(query);
  return /^\d+$/.test(query) ? found : [...found.filter(isFirst), ...found.filter((item) => !isFirst(item))];
}

export interface Section<Item> {
  readonly letter: string;
  readonly items: readonly Item[];
}

/** Grouped by first letter, in the order in which the letters come. */
export const sectionsOf = <Item extends Searched>(items: readonly Item[]): readonly Section<Item>[] =>
  [...groupBy(items, ({ name }) => initial(name))].map(([letter, members]) => ({ letter, items: members }));
