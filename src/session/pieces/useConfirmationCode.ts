import { useRef } from 'react';
import { latinDigits } from '../../l10n/latinDigits';
import { useTexts } from '../../l10n/useTexts';

/** Messages write codes in groups, such as `123 456`. */
const readCode = (typed: string): string => latinDigits(typed).replace(/[\s\p{Pd}\p{Cf}]/gu, '');

interface ConfirmationCode {
  readonly read: (typed: string) => string;
  /** Sending this code again would only bring the user closer to the broker's limit. */
  readonly isRefused: (typed: string) => boolean;
  readonly refuse: (typed: string) => void;
  /** Another code was requested: it may be the same. */
  readonly forget: () => void;
  /** Asks for another code if the broker accepts no more attempts. */
  readonly errorOf: (field: { readonly error: string | undefined }) => string | undefined;
}

export function useConfirmationCode(holder: { readonly isCodeUsedUp: boolean }): ConfirmationCode {
  const { t } = useTexts();
  const refused = useRef<string>(undefined);
  return {
    read: readCode,
    isRefused: (typed) => holder.isCodeUsedUp || readCode(typed) === refused.current,
    refuse: (typed) => {
      refused.current = readCode(typed);
    },
    forget: () => {
      refused.current = undefined;
    },
    errorOf: ({ error }) => (holder.isCodeUsedUp ? t('verification_code_used_up') : error),
  };
}
