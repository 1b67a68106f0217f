import { afterEach, expect, it } from 'vitest';
import { type DateStyle, formatAge, formatDate } from './dates';
import { setFormatLocale } from './formatLocale';
import { type AppLocale, parseLocaleTag } from './locale';

const use = (tag: string): void => setFormatLocale(parseLocaleTag(tag) as AppLocale);
afterEach(() => use('en'));

const justAfterMidnight = new Date(2024, 2, 5, 0, 5);

it.each<[string, DateStyle, string]>([
  ['en', 'date', '05.03.2024'],
  ['zh-Hant', 'date', '2024.03.05'],
  ['en', 'dateTime', '05.03.2024 00:05'],
  ['en', 'timeAndDay', '0:05 5 Mar'],
  ['es-MX', 'longDate', '5 de marzo de 2024'],
  ['pt-BR', 'dayHeading', '5 de março de 2024'],
  ['pt-BR', 'monthYear', 'mar. de 2024'],
  ['vi', 'timeAndDay', '0:05 5 thg 3'],
  ['vi', 'monthYear', 'Tháng 3, 2024'],
  ['zh-Hans', 'dayHeading', '2024年3月5日'],
  ['zh-Hant', 'timeAndDay', '3月5日 0:05'],
  ['ko-KR', 'monthYear', '2024년 3월'],
  ['en', 'dayHeading', '05 March, 2024'],
  ['ar', 'dayHeading', '05 مارس، 2024'],
  ['en', 'monthYear', 'Mar, 2024'],
  ['tr', 'dayHeading', '05 Mart 2024'],
  ['th', 'monthYear', 'มี.ค. 2024'],
])('in %s the %s is %s', (tag, style, text) => {
  use(tag);
  expect(formatDate(justAfterMidnight, style)).toBe(text);
});

it('formats recent times relatively and older ones as a date', () => {
  const now = new Date(2024, 2, 5, 12);
  const before = (seconds: number) => formatAge(new Date(now.getTime() - seconds * 1000), now, 1, 'date');
  const ages = [-300, 59, 300, 7199, 86_400, 86_401].map(before);
  expect(ages).toEqual(['now', 'now', '5 minutes ago', '1 hour ago', 'yesterday', '04.03.2024']);
  const early = new Date(2024, 2, 5, 8);
  const late = (hour: number) => formatAge(new Date(2024, 2, 3, hour), early, 3, 'date');
  expect([late(23), late(7)]).toEqual(['2 days ago', '2 days ago']);
  use('th');
  expect(before(300)).toBe('5 นาทีที่ผ่านมา');
});
