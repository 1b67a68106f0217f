import type { MessageKey, Translate } from '../../l10n/texts';

interface PasswordRule {
  readonly label: MessageKey;
  /** Characters that the rule lists. The space needs a name. */
  readonly signs?: readonly string[];
  /** The rule as a sentence, if the label is none. */
  readonly sentence?: MessageKey;
  readonly isMet: (password: string) => boolean;
}

export const longestPassword = 16;

/** Rules for a new password. "Letters" are A to Z. */
export const passwordRules: readonly PasswordRule[] = [
  { label: 'registration_password_hint_lowercase', isMet: (password) => /[a-z]/.test(password) },
  { label: 'registration_password_hint_uppercase', isMet: (password) => /[A-Z]/.test(password) },
  { label: 'registration_password_hint_number', isMet: (password) => /\d/.test(password) },
  {
    label: 'registration_password_hint_not_allowed',
    signs: ['&', '<', '>', ' '],
    sentence: 'registration_password_hint_forbidden_characters',
    isMet: (password) => !/[\s<>&]/.test(password),
  },
  { label: 'registration_password_hint_length', isMet: ({ length }) => length >= 8 && length <= longestPassword },
];

/** For password managers, which suggest passwords by them. */
export const suggestionRules = `minlength: 8; maxlength: ${longestPassword}; required: lower; required: upper; required: digit; allowed: [-]`;

export const isGoodPassword = (password: string): boolean => passwordRules.every(({ isMet }) => isMet(password));

/** All unmet rules in one text. */
export function passwordFault(password: string, t: Translate): string | undefined {
  const broken = passwordRules.filter(({ isMet }) => !isMet(password));
  return broken.map(({ label, sentence }) => t(sentence ?? label)).join(' · ') || undefined;
}
