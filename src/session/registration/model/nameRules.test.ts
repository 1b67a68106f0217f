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
  // Takes forever if a character matches two parts of the pattern.
  [`${'a'.repeat(73)}@`, 'invalid'],
])('finds in the name "%s" %s', (name, fault) => expect(nameFault(name)).toBe(fault));
