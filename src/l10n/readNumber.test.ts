import { describe, expect, it } from 'vitest';
import { readNumber } from './readNumber';

describe('typed and pasted numbers', () => {
  it.each([
    ['2,330.50', 2, '2330.50'],
    ['2.330,50', 2, '2330.50'],
    ['2,330', 2, '2330'],
    ['2,33', 2, '2.33'],
    // Typed on a keyboard without a point.
    ['1,085', 5, '1.085'],
    ['0,010', 2, '0.010'],
    ['1,234,567', 2, '1234567'],
    ['1 000 000,5', 2, '1000000.5'],
    ["1'000.5", 2, '1000.5'],
    ['$ 1.08422 ', 5, '1.08422'],
    ['٢٬٣٣٠٫٥٠', 2, '2330.50'],
    ['0012.5', 5, '12.5'],
    ['1.234567', 3, '1.234567'],
    ['000', 2, '0'],
    ['.5', 2, '0.5'],
    [',', 2, '0.'],
    ['12.', 2, '12.'],
    ['12.5', 0, '12.5'],
    ['12.', 0, '12.'],
    ['10.999', 2, '10.999'],
    ['', 2, ''],
  ])('reads %j for a field with %i decimals as %j where a point stands before them', (text, digits, number) =>
    expect(readNumber(text, { separator: '.', digits })).toBe(number),
  );

  it.each([
    ['2.330,50', 2, '2330.50'],
    ['2,330.50', 2, '2330.50'],
    ['2.330', 2, '2330'],
    ['1,000', 2, '1.000'],
    ['150.520', 3, '150.520'],
  ])('reads %j for a field with %i decimals as %j where a comma stands before them', (text, digits, number) =>
    expect(readNumber(text, { separator: ',', digits })).toBe(number),
  );

  it.each(['1.2.3', '2,330.5.', '1,23,456', '12/34', '31.12.2026', '-5', '1e5', 'abc', '2,33.5', '2 33'])('rejects %j', (text) =>
    expect(readNumber(text, { separator: '.', digits: 2 })).toBeUndefined(),
  );
});
