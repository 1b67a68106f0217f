import { useRef } from 'react';

/** Messages write codes in groups, such as `123 456`. */
const readCode = (typed: string): string => typed.replace(/[\s\p{Pd}\p{Cf}]/gu, '');

interface ConfirmationCode {
  readonly read: (typed: string) => string;
  /** The broker has refused this code. Sending it again would only bring the user closer to its limit. */
  readonly isRefused: (typed: string) => boolean;
  readonly refuse: (typed: string) => void;
  /** Another code was requested: it may be the same. */
  readonly forget: () => void;
}

export function useConfirmationCode(): ConfirmationCode {
  const refused = useRef<string>(undefined);
  return {
    read: readCode,
    isRefused: (typed) => readCode(typed) === refused.current,
    refuse: (typed) => {
      refused.current = readCode(typed);
    },
    forget: () => {
      refused.current = undefined;
    },
  };
}
