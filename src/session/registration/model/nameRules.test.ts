import { expect, it } from 'vitest';
import { nameFault } from './nameRules';

it.each([
  ['Mia', undefined],
  [' Anne-Marie O’Neil, Jr. ', undefined],
  ['Мария', undefined],
  ['李小龙', undefined],
  ['王', undefined],
  ['김', undefined],
  ['Louis 2', undefined],
  ['', 'required'],
  ['   ', 'required'],
  ['M', 'short'],
  ['2nd', 'unreal'],
  [' 2nd', 'unreal'],
  ['a'.repeat(74), undefined],
  [` ${'a'.repeat(74)} `, undefined],
  ['a'.repeat(75), 'long'],
  ['Anne--Marie', 'invalid'],
  ['mia@', 'invalid'],
])('finds in the name "%s" %s', (name, fault) => expect(nameFault(name)).toBe(fault));

it('validates a long name quickly', () => {
  const start = performance.now();
  expect(nameFault(`${'a'.repeat(73)}@`)).toBe('invalid');
  expect(performance.now() - start).toBeLessThan(100);
});
