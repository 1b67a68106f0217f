import { createHash } from 'node:crypto';

const common = { 'x-content-type-options': 'nosniff' };

const policy = (rules: Readonly<Record<string, string>>): string =>
  Object.entries(rules)
    .map(([rule, value]) => `${rule} ${value}`)
    .join('; ');

/** Allows only this exact inline script. */
const inline = (script: string): string => `'sha256-${createHash('sha256').update(script).digest('base64')}'`;

/**
 * For the app: only its own scripts, and no embedding in frames. Inline styles are allowed because articles and bank details
 * contain them, and so are images of any site because of the news. Payment, registration and identity check run in frames of
 * any provider, which learns the app's origin but never the page's path.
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
  // Without it, the first request of each visit could go out without https.
  'strict-transport-security': 'max-age=31536000',
  // A page that opened the app could otherwise replace it with a fake sign-in. Framed services need the windows that they open.
  'cross-origin-opener-policy': 'same-origin-allow-popups',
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

/**
 * For pages that the app shows in a frame. Their URL may contain a ticket. `sandbox` denies them the storage and the rights of
 * the app, also if a page of another origin leads to them: its frame allows storage.
 */
export const framedHeaders = (script: string): Readonly<Record<string, string>> => {
  const headers = alone(script, "'self'");
  return { ...headers, 'content-security-policy': `${headers['content-security-policy']}; sandbox allow-scripts allow-forms allow-popups` };
};

/** For framed pages whose messages the app accepts only from their origin, which `sandbox` would hide. */
export const originHeaders = (script: string): Readonly<Record<string, string>> => alone(script, "'self'");

/** For pages that are never framed. */
export const consoleHeaders = (script: string): Readonly<Record<string, string>> => ({
  ...alone(script, "'none'"),
  'x-frame-options': 'DENY',
});
