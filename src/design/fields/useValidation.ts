import { useState } from 'react';

/** What is wrong with a value, in words. */
type Validator<Value> = (value: Value) => string | undefined;

export interface Validation {
  /** Spread into the field: `<TextField {...email.field} />`. */
  readonly field: { readonly error: string | undefined; readonly onFocus: () => void; readonly onBlur: () => void };
  /** For the submit button: shows the error there is and tells whether there was none. */
  readonly check: () => boolean;
}

/**
 * Nobody is corrected while still typing for the first time: an error shows when the field is left, and once it
 * showed, every key press checks again.
 */
export function useValidation<Value>(value: Value, validate: Validator<Value>): Validation {
  const [isChecking, setChecking] = useState(false);
  const error = validate(value);
  return {
    field: {
      error: isChecking ? error : undefined,
      onFocus: () => setChecking((was) => was && error !== undefined),
      onBlur: () => setChecking(true),
    },
    check: () => {
      setChecking(true);
      return error === undefined;
    },
  };
}
