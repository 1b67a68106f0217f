import type { MessageKey } from '../../l10n/texts';

interface PasswordRule {
  readonly label: MessageKey;
  /** Signs that the label is about, and the blank beside them, which needs a name. */
  readonly signs?: readonly string[];
  readonly isMet: (password: string) => boolean;
}

/** What a new password must be like, in the order in which people read it. */
export const passwordRules: readonly PasswordRule[] = [
  { label: 'registration_password_hint_lowercase', isMet: (password) => /\p{Ll}/u.test(password) },
  { label: 'registration_password_hint_uppercase', isMet: (password) => /\p{Lu}/u.test(password) },
  { label: 'registration_password_hint_number', isMet: (password) => /\d/.test(password) },
  {
    label: 'registration_password_hint_not_allowed',
    signs: ['&', '<', '>', ' '],
    isMet: (password) => !/[\s<>&]/.test(password),
  },
  { label: 'registration_password_hint_length', isMet: (password) => password.length >= 8 && password.length <= 16 },
];

export const isGoodPassword = (password: string): boolean => passwordRules.every(({ isMet }) => isMet(password));
