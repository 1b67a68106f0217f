import { readFileSync } from 'node:fs';
import { describe, expect, test } from 'vitest';
import colors from '../../../assets/colors.json';
import { colorProperties, colorsCss, cssColor, type Theme } from './colorSets';

const channels = (color: string): number[] =>
  [1, 3, 5].map((at) => {
    const value = Number.parseInt(color.slice(at, at + 2), 16) / 255;
    return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
  });
const light = (color: string): number =>
  channels(color).reduce((sum, value, index) => sum + value * ([0.2126, 0.7152, 0.0722][index] ?? 0), 0);
const contrast = (a: string, b: string): number => (Math.max(light(a), light(b)) + 0.05) / (Math.min(light(a), light(b)) + 0.05);

const grounds = ['background', 'surface', 'neutral-75'];
const accounts = Object.keys(colors.light.accountTypeColorScheme).map(
  (type) => [`account-${type}-primary`, `account-${type}-background`] as const,
);

/** Every text colour with the surfaces it is used on. */
const pairs = [
  ...['on-surface', 'on-background', 'label', 'hint', 'primary', 'error', 'success', 'warning-500'].flatMap((text) =>
    grounds.map((ground) => [text, ground] as const),
  ),
  ...['trade-price-up', 'trade-price-down', 'trade-market-available', 'trade-market-unavailable'].map((text) => [text, 'surface'] as const),
  ...['unverified', 'pending', 'rejected', 'approved'].map((status) => [`status-${status}`, 'surface'] as const),
  ['on-primary', 'primary'],
  ['on-secondary', 'secondary'],
  ['primary', 'secondary'],
  ['on-error', 'error'],
  ['trade-price-up', 'success-75'],
  ['trade-price-down', 'error-75'],
  ['success', 'success-75'],
  ['error', 'error-75'],
  ['warning-500', 'warning-300'],
  ['neutral', 'neutral-75'],
  ['trade-on-ask', 'trade-ask'],
  ['trade-on-bid', 'trade-bid'],
  ['slide-notification-icon', 'slide-notification-background'],
  ['slide-favorite-icon', 'slide-favorite-background'],
  ...accounts,
] as const;

describe.each<Theme>(['light', 'dark'])('%s colours', (theme) => {
  const values = new Map(colorProperties(colors[theme]));

  test('have enough contrast for every text', () => {
    const weak = pairs
      .map(([text, ground]) => ({
        pair: `${text} on ${ground}`,
        contrast: contrast(values.get(`--${text}`) ?? '', values.get(`--${ground}`) ?? ''),
      }))
      .filter((each) => !(each.contrast >= 4.5));
    expect(weak).toEqual([]);
  });
});

test('both themes have the same colours', () => {
  const names = (theme: Theme): string[] => colorProperties(colors[theme]).map(([name]) => name);
  expect(names('dark')).toEqual(names('light'));
});

test('match in the style sheet and the asset file', () => {
  expect(readFileSync(new URL('./colors.css', import.meta.url), 'utf8')).toBe(colorsCss(colors));
});

test('colours are parsed with and without alpha', () => {
  expect(['#1F47CD', 'FF1F47CD', '80000000'].map(cssColor)).toEqual(['#1f47cd', '#1f47cdff', '#00000080']);
  expect(() => cssColor('#FFF')).toThrow('is not a colour');
});
