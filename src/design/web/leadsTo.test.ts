import { expect, it } from 'vitest';
import { leadsTo } from './leadsTo';

it.each([
  ['https://pay.example/back/?transaction=7', 'https://pay.example/back/', true],
  ['https://pay.example/back/', 'https://pay.example', true],
  ['https://pay.example.evil.test/back/', 'https://pay.example', false],
  ['https://pay.example/', 'https://pay.example/back/', false],
  ['http://pay.example/back/', 'https://pay.example/back/', false],
  ['https://pay.example/', '', false],
  ['javascript:alert(1)', 'javascript:', false],
])('%s for %s: %s', (address, wanted, expected) => expect(leadsTo(address, wanted)).toBe(expected));

it.each([
  ['https://my.example/pay/7', false],
  ['https://my.example/pay/7/check', false],
  ['https://my.example/?status=paid', true],
])('%s for the root of the site on which the page was opened: %s', (address, expected) =>
  expect(leadsTo(address, 'https://my.example/', 'https://my.example/pay/7')).toBe(expected),
);
