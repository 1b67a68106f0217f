import { expect, test } from 'vitest';
import { searchList, sectionsOf } from './searchList';

const countries = [
  { name: 'Bahamas', phoneCode: '1-242' },
  { name: 'Bolivia (Plurinational State of)', localName: 'Bolivia', phoneCode: '591' },
  { name: 'British Indian Ocean Territory', phoneCode: '246' },
  { name: 'India', localName: 'भारत', phoneCode: '91', ownName: 'Ấn Độ' },
  { name: 'Indonesia', localName: 'Indonesia', phoneCode: '62', ownName: 'İndonezya' },
  { name: 'Korea, Republic of', localName: '대한민국', phoneCode: '82' },
  { name: 'United Kingdom', phoneCode: '44', ownName: 'สหราชอาณาจักร' },
];

test.each([
  ['ind', 'India, Indonesia, British Indian Ocean Territory'],
  ['IND', 'India, Indonesia, British Indian Ocean Territory'],
  ['republic', 'Korea, Republic of'],
  ['plurinational', 'Bolivia (Plurinational State of)'],
  ['united kingdom ', 'United Kingdom'],
  ['indian oc', 'British Indian Ocean Territory'],
  ['댛', 'Korea, Republic of'],
  ['대한', 'Korea, Republic of'],
  ['สหราช', 'United Kingdom'],
  ['an do', 'India'],
  ['indonez', 'Indonesia'],
  ['+4', 'United Kingdom'],
  ['+٤', 'United Kingdom'],
  ['9', 'India'],
  ['+1-242', 'Bahamas'],
  ['1 242', 'Bahamas'],
  ['+1242', 'Bahamas'],
  ['xyz', ''],
])('"%s" finds %s', (query, names) => {
  expect(
    searchList(countries, query)
      .map(({ name }) => name)
      .join(', '),
  ).toBe(names);
});

test('a lone plus finds everything, grouped by first letter', () => {
  expect(sectionsOf(searchList(countries, '+')).map(({ letter, items }) => `${letter}${items.length}`)).toEqual(['B3', 'I2', 'K1', 'U1']);
});

test('groups names of other languages by their letters', () => {
  const letters = (names: readonly string[]) => sectionsOf(names.map((name) => ({ name }))).map(({ letter }) => letter);
  expect(letters(['Áo', 'Ấn Độ', 'เกาหลีใต้', 'กัมพูชา', '가나', '과테말라'])).toEqual(['A', 'ก', '\u1100']);
});
