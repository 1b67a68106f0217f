import { expect, test } from 'vitest';
import { scaleFactors } from './screenSize';

test.each([
  ['the screen it is drawn for', 375, 812, 1, 1, 1],
  ['a larger phone', 390, 844, 1.04, 1.0394, 1.04],
  ['a tablet, capped', 1024, 1366, 2, 1.6823, 1.5],
  ['a square counts as turned', 500, 500, 0.6158, 1.3333, 1.3333],
  ['a turned phone', 844, 390, 0.4803, 2, 1.5],
])('%s', (_, width, height, byWidth, byHeight, text) => {
  const factors = scaleFactors(width, height);
  expect(factors.width).toBeCloseTo(byWidth, 4);
  expect(factors.height).toBeCloseTo(byHeight, 4);
  expect(factors.text).toBeCloseTo(text, 4);
});
