import { expect, it } from 'vitest';
import { linkedContact } from './linkedContact';

const scare = 'your bank. Your account is blocked: call +44 20 7946 0000 now';

it.each([
  ['phone', '447700900123', true],
  ['email', 'alex@example.com', true],
  ['phone', 'alex@example.com', false],
  ['phone', scare, false],
  ['email', scare, false],
  ['email', `"${scare}"@example.com`, false],
  ['email', undefined, false],
] as const)('the contact for a code by %s may be %j: %s', (provider, value, isContact) => {
  expect(linkedContact(provider, value)).toBe(isContact ? value : undefined);
});
