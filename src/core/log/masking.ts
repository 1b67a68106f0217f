import { isDecimal } from '../isDecimal';

/**
 * The only members of records whose texts, numbers and dates are logged: kinds, states, positions, and ids that support looks up. All others
 * may be secret, personal or financial, so a new member stays hidden until it is listed here.
 */
const harmless = new Set(
  `type kind status kycStatus state statusCode errorCode traceId version appVersion provider destinationType fromType toType serverType
  deviceType applicationId ApplicationId appId id typeId pspId categoryId postId transactionId transactionOutId transactionInId leadId
  inspectionId orderId OrderId OrderType Symbol currency paymentCurrency accountCurrency defaultPaymentCurrency leverage language
  languageCode languageId countryId phoneCountryId countryOfResidenceId countryOfCitizenshipId countryIso countryCode phoneCode isoCode
  shortCode longCode symbol side period chartType mainState secondaryState menu field level flow page pageNumber pageSize sortOrder index
  count unread date start end timestamp accessTokenExpiry refreshTokenExpiry`.split(/\s+/),
);

const isPlainNumber = (text: string): boolean => /^[-+]?\d[\d\s,]*(\.\d*)?$/.test(text);

const hidden = '***';

/** Every pattern starts at a word boundary: otherwise long texts, such as encoded pictures, would block the page. */
const texts: readonly (readonly [RegExp, string])[] = [
  [/(Bearer\s+)[\w.~+/=-]+/gi, `$1${hidden}`],
  [/\beyJ[\w-]+\.[\w-]+\.[\w-]*/g, hidden],
  [/([?&](?:access_token|token|ticket|serialNumber|phone|email|login|name|\w*account\w*|\w*amount)=)[^&\s"']*/gi, `$1${hidden}`],
  // The path of the device's settings.
  [/(\/settings\/)[^/\s\]?]+(?=\/\d)/g, `$1${hidden}`],
  [/(\b\w*account\w*"?\s*[:=]\s*"?)\d+/gi, `$1${hidden}`],
  [
    /(\b(?=\w*(?:password|(?:token|authorization|code|login|phone|email)\b))\w+"?\s*[:=]\s*)("(?:[^"\\]|\\.)*"|'[^']*'|[^\s,;}&]+)/gi,
    `$1${hidden}`,
  ],
  [/(^|[^\w.+-])[\w.+-]+(?:@|%40)[\w-]+(?:\.[\w-]+)+/g, `$1${hidden}`],
  [/\+\d[\d\s-]{6,}\d/g, hidden],
];

/** Masks secrets. Everything that is logged, exported or reported passes through here. */
export function maskText(text: string): string {
  let masked = text;
  for (const [pattern, replacement] of texts) masked = masked.replace(pattern, replacement);
  return masked;
}

/** Short text of a record: only harmless members are shown, lists appear as their length. */
export function maskValue(value: unknown, depth = 0): string {
  // Typed amounts and account numbers are strings.
  if (isDecimal(value) || (typeof value === 'string' && isPlainNumber(value))) return hidden;
  if (typeof value === 'string') {
    // Mask before truncating: a truncated secret no longer matches the patterns.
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
  const isHidden = (key: string, member: unknown): boolean =>
    (typeof member === 'string' || typeof member === 'number' || member instanceof Date) && !harmless.has(key);
  const text = members.map(([key, member]) => `${key}: ${isHidden(key, member) ? hidden : maskValue(member, depth + 1)}`).join(', ');
  return text ? `${type}{${text}}` : type || '{}';
}
