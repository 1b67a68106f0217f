import { AppException } from '../../core/failures';

/** The colours of a theme in `assets/colors.json`: RRGGBB or AARRGGBB, partly in groups. */
interface ColorSet {
  readonly [name: string]: string | ColorSet;
}

export type Theme = 'light' | 'dark';
type ThemeColorSets = Readonly<Record<Theme, ColorSet>>;

/** A colour from the asset file in CSS notation. */
export function cssColor(text: string): string {
  const digits = text.replace(/^#/, '').toLowerCase();
  if (/^[\da-f]{6}$/.test(digits)) return `#${digits}`;
  if (/^[\da-f]{8}$/.test(digits)) return `#${digits.slice(2)}${digits.slice(0, 2)}`;
  throw new AppException({ message: { l10NKey: '', defaultValue: `"${text}" is not a colour` } });
}

const groups: Readonly<Record<string, string>> = {
  accountTypeColorScheme: 'account',
  slideActionColorScheme: 'slide',
  tradeColorScheme: 'trade',
  userStatusColorScheme: 'status',
};

const propertyName = (name: string): string =>
  groups[name] ?? name.replace(/_/g, '-').replace(/[A-Z]/g, (capital) => `-${capital.toLowerCase()}`);

/** `onPrimary` becomes `--on-primary`, `accountTypeColorScheme.ecn.background` becomes `--account-ecn-background`. */
export function colorProperties(set: ColorSet, prefix = '-'): readonly (readonly [name: string, color: string])[] {
  return Object.entries(set).flatMap(([key, value]) => {
    const name = `${prefix}-${propertyName(key)}`;
    return typeof value === 'string' ? [[name, cssColor(value)] as const] : colorProperties(value, name);
  });
}

/** With `only`, browsers that darken light pages respect the user's choice of the light theme. */
export function colorsCss(sets: ThemeColorSets): string {
  const block = (selector: string, theme: Theme): string =>
    [
      `${selector} {`,
      `  color-scheme: only ${theme};`,
      ...colorProperties(sets[theme]).map(([name, color]) => `  ${name}: ${color};`),
      '}',
      '',
    ].join('\n');
  return `/* Generated from assets/colors.json by: npx tsx src/design/theme/writeColors.ts */

${block(':root,\n[data-theme="light"]', 'light')}\n${block('[data-theme="dark"]', 'dark')}`;
}
