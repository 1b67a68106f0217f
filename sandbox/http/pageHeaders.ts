import { createHash } from 'node:crypto';

const common = { 'x-content-type-options': 'nosniff' };

const policy = (rules: Readonly<Record<string, string>>): string =>
  Object.entries(rules)
    .map(([rule, value]) => `${rule} ${value}`)
    .join('; ');

/** Only a script that the page was written with may run on it. */
const inline = (script: string): string => `'sha256-${createHash('sha256').update(script).digest('base64')}'`;

/**
 * For the app: its own scripts only, and nobody puts it into a frame. Styles may stand in the text, because articles and
 * bank details bring theirs; so may pictures of the news from any site. Payment, registration and identity check are shown in frames and may come from any provider,
 * which learns the app's origin, but never the address of a page.
 */
export const appHeaders = (services: readonly string[]): Readonly<Record<string, string>> => ({
  ...common,
  'content-security-policy': policy({
    'default-src': "'self'",
    'connect-src': ["'self'", ...services].join(' '),
    'style-src': "'self' 'unsafe-inline'",
    'img-src': "'self' data: blob: https:",
    'frame-src': "'self' https:",
    'object-src': "'none'",
    'base-uri': "'none'",
    'form-action': "'self'",
    'frame-ancestors': "'none'",
  }),
  'x-frame-options': 'DENY',
  'referrer-policy': 'strict-origin',
});

const alone = (script: string, ancestors: string): Readonly<Record<string, string>> => ({
  ...common,
  'content-security-policy': policy({
    'default-src': "'self'",
    'script-src': inline(script),
    'style-src': "'unsafe-inline'",
    'img-src': "'self' data:",
    'object-src': "'none'",
    'base-uri': "'none'",
    'frame-ancestors': ancestors,
  }),
  'referrer-policy': 'no-referrer',
});

/** For a page that the app shows in a frame. Its address may hold a ticket. */
export const framedHeaders = (script: string): Readonly<Record<string, string>> => alone(script, "'self'");

/** For a page that stands alone. */
export const consoleHeaders = (script: string): Readonly<Record<string, string>> => ({
  ...alone(script, "'none'"),
  'x-frame-options': 'DENY',
});
