import { useState } from 'react';
import { keysOf } from '../../core/keysOf';
import { afterPress } from '../typing/afterPress';

/** Returns the error text of a value. The other values are there for rules between fields. */
type Check<Values, Value> = (value: Value, values: Values) => string | undefined;

export interface FieldRules<Values> {
  readonly checks?: { readonly [Name in keyof Values]?: Check<Values, Values[Name]> };
  /**
   * Whether further typing may still make a value valid. Such a field shows no error while the user types in it, and shows it at any
   * other time, because its rules may change by themselves. All other fields are checked when they lose the focus.
   */
  readonly unfinished?: { readonly [Name in keyof Values]?: (value: Values[Name], values: Values) => boolean };
}

/** Decides which errors are visible: a field shows none before it was left once, and then checks every key press. */
export function useFieldChecks<Values extends object>(values: Values, { checks = {}, unfinished = {} }: FieldRules<Values>) {
  const [checked, setChecked] = useState<ReadonlySet<keyof Values>>(new Set());
  const [typed, setTyped] = useState<keyof Values>();

  const names = keysOf(values);
  const errorOf = (name: keyof Values, of = values): string | undefined => checks[name]?.(of[name], of);
  const isVisible = (name: keyof Values): boolean => {
    const mayBecomeValid = unfinished[name];
    return mayBecomeValid ? name !== typed || !mayBecomeValid(values[name], values) : checked.has(name);
  };

  return {
    visibleError: (name: keyof Values): string | undefined => (isVisible(name) ? errorOf(name) : undefined),
    isWrong: (of: Values): boolean => names.some((name) => errorOf(name, of) !== undefined),
    /**
     * Shows all present errors. A field that is valid now, or not on the page, gets none before it was left. After a valid submit
     * there are none, so that the user is not corrected at once when the server refuses a value.
     */
    show(of: Values): void {
      const wrong = names.filter((name) => errorOf(name, of) !== undefined);
      setChecked((all) => new Set(wrong.length > 0 ? [...all, ...wrong] : []));
      setTyped(undefined);
    },
    /** No field counts as left any more: the form begins anew. */
    forget: () => setChecked(new Set()),
    onType: setTyped,
    onFocus(name: keyof Values): void {
      if (checked.has(name) && errorOf(name) === undefined) setChecked((all) => new Set([...all].filter((each) => each !== name)));
    },
    onBlur(name: keyof Values): void {
      // The user has switched to another app, for example to look up the value, and will go on typing.
      if (!document.hasFocus()) return;
      afterPress(() => {
        setTyped((last) => (last === name ? undefined : last));
        setChecked((all) => (all.has(name) ? all : new Set([...all, name])));
      });
    },
  };
}
