import { isDecimal } from '../decimal';

/** Members whose value never leaves memory: secrets, what tells who the client is, and words of the broker, which hold amounts. */
const secretKey =
  /^(.*password.*|.*token|authorization|.*code|digit|digits|pin|login|ticket|.*e-?mail.*|.*phone|.*phoneNumber|maskedPhone|firstName|lastName|fullName|visitorName|name|documentNumber|fieldValues|pspFields|birthDate|hash|salt|signature|remoteIpAddress|message|defaultValue)$/i;
const openKey = /^(countryCode|phoneCode|languageCode|isoCode|shortCode|longCode|statusCode|errorCode|hasToken)$/;

/** Which accounts a client has and how much is on them is nobody's business either. */
const moneyKey = /account|amount|balance|equity|margin|profit|volume|lots|funds|interest/i;
const isPlainNumber = (text: string): boolean => /^[-+]?\d[\d\s,]*(\.\d*)?$/.test(text);

const hidden = '***';

/** Each begins at the beginning of a word only: else a long one, as pictures in text form are, would hold up the page. */
const texts: readonly (readonly [RegExp, string])[] = [
  [/(Bearer\s+)[\w.~+/=-]+/gi, `$1${hidden}`],
  [/\beyJ[\w-]+\.[\w-]+\.[\w-]*/g, hidden],
  [/([?&](?:access_token|token|ticket|phone|email|login|name|\w*account\w*|\w*amount)=)[^&\s"']*/gi, `$1${hidden}`],
  [
    /(\b(?=\w*(?:password|(?:token|authorization|code|login|phone|email)\b))\w+"?\s*[:=]\s*)("(?:[^"\\]|\\.)*"|'[^']*'|[^\s,;}&]+)/gi,
    `$1${hidden}`,
  ],
  [/(?<![\w.+-])[\w.+-]+(?:@|%40)[\w-]+(?:\.[\w-]+)+/g, hidden],
  [/\+\d[\d\s-]{6,}\d/g, hidden],
];

/** The one rule for everything that is written down: logs, exports and reports pass through here. */
export function maskText(text: string): string {
  let masked = text;
  for (const [pattern, replacement] of texts) masked = masked.replace(pattern, replacement);
  return masked;
}

/** A short text form of a record: secrets hidden, lists by their length, never a whole payload. */
export function maskValue(value: unknown, depth = 0): string {
  // Typed amounts and the numbers of accounts are texts.
  if (isDecimal(value) || (typeof value === 'string' && isPlainNumber(value))) return hidden;
  if (typeof value === 'string') {
    // Half a secret is not known for one any more: first the mask, then the cut.
    const masked = maskText(value);
    return masked.length > 80 ? `${masked.slice(0, 80)}…` : masked;
  }
  if (typeof value !== 'object' || value === null) return typeof value === 'function' ? 'function' : String(value);
  if (value instanceof Date) return value.toString();
  if (value instanceof Error) return maskText(`${value.name}: ${value.message}`);
  if (Array.isArray(value)) return `[${value.length}]`;
  if (depth > 1) return '{…}';
  const members = Object.entries(value).filter(([key]) => key !== 'type' || depth > 0);
  const type = depth === 0 && 'type' in value && typeof value.type === 'string' ? value.type : '';
  const isSecret = (key: string, member: unknown): boolean =>
    (secretKey.test(key) && !openKey.test(key)) || (typeof member === 'number' && moneyKey.test(key));
  const text = members.map(([key, member]) => `${key}: ${isSecret(key, member) ? hidden : maskValue(member, depth + 1)}`).join(', ');
  return text ? `${type}{${text}}` : type || '{}';
}
