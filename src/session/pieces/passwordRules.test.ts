import { expect, it } from 'vitest';
import { formatDurationClock } from '../../l10n/formatDurationClock';
import { isEmail } from '../contact/email';
import { isGoodPassword } from './passwordRules';

it.each([
  ['Secret12', true],
  ['Secret1', false],
  ['Secret12345678901', false],
  ['secret12', false],
  ['SECRET12', false],
  ['Secretss', false],
  ['Secret 12', false],
  ['Secret<12', false],
  ['Sécrèt#12', true],
  ['Пароль12', false],
])('validates the password %s', (password, isGood) => expect(isGoodPassword(password)).toBe(isGood));

it.each([
  [3_725_000, '1:02:05', '02:05'],
  [60_000, '0:01:00', '01:00'],
  [90_000_000, '25:00:00', '00:00'],
])('formats %i ms as a countdown', (milliseconds, long, short) => {
  expect(formatDurationClock(milliseconds)).toBe(long);
  expect(formatDurationClock(milliseconds, { showHours: false })).toBe(short);
});

it.each([
  ['alex@example.com', true],
  ['alex.m+x@mail.example.co.uk', true],
  ['alex@example', false],
  ['alex@@example.com', false],
  ['alex morgan@example.com', false],
  ['alex@.com', false],
  ['alex..m@example.com', false],
  [' Alex@Example.com ', true],
  [`alex@${'a.'.repeat(120)}1`, false],
])('validates the e-mail address %s', (address, isGood) => expect(isEmail(address)).toBe(isGood));
