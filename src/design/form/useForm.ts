import { type FormEvent, type RefObject, useEffect, useRef, useState } from 'react';
import { mapErrorToFailure, SubmitCancelled } from '../../core/failures';
import { keysOf } from '../../core/keysOf';
import { useTexts } from '../../l10n/useTexts';
import { toasts } from '../feedback/toasts';
import { guardSecondTap } from '../layers/guardSecondTap';

/** What is wrong with a value, in words; the other values are there for rules between fields. */
type Check<Values, Value> = (value: Value, values: Values) => string | undefined;

type FieldTexts<Values> = { readonly [Name in keyof Values]?: string | undefined };

interface FormPlan<Values> {
  /** What stands in the fields at first. A form whose values live elsewhere gives the present ones as `values`. */
  readonly start?: Values;
  readonly values?: Values;
  /** Hears of every change: to keep it for the way back, or to change `values`. */
  readonly onChange?: (change: Partial<Values>, values: Values) => void;
  readonly checks?: { readonly [Name in keyof Values]?: Check<Values, Values[Name]> };
  /**
   * Whether more typing may still make a value right. Such a field is left in peace while it is being typed into, and says at any
   * other time what is wrong, as its rules may change by themselves. Fields without this are corrected when they are left.
   */
  readonly unfinished?: { readonly [Name in keyof Values]?: (value: Values[Name], values: Values) => boolean };
  /**
   * Submits the values. Once it has resolved, the form accepts no further submit: the page that replaces it may load slowly, and a
   * second tap would pay twice. A submit that changed nothing throws `SubmitCancelled`; any other error is shown, and the user can retry.
   */
  readonly send: (values: Values) => unknown;
  /** The page stays after a successful submit and may submit again. */
  readonly isReusable?: boolean;
  /** What a refusal means for single fields. Those that the server itself names by the fields' names are told without. */
  readonly refusals?: (error: unknown, values: Values) => FieldTexts<Values> | undefined;
}

/** Spread into a field: `<TextField label={…} {...form.field('email')} />`. */
export interface FieldBinding<Value> {
  readonly name: string;
  readonly value: Value;
  readonly onChange: (value: Value) => void;
  readonly error: string | undefined;
  readonly onFocus: () => void;
  readonly onBlur: () => void;
}

export interface FormControl<Values> {
  readonly values: Values;
  readonly field: <Name extends keyof Values & string>(name: Name) => FieldBinding<Values[Name]>;
  readonly change: (change: Partial<Values>) => void;
  /** While submitting, and after a successful submit until the form is gone. */
  readonly isBusy: boolean;
  /** Checks, shows what is wrong and brings the first wrong field into view; else sends. */
  readonly submit: (event?: FormEvent) => Promise<void>;
  readonly ref: RefObject<HTMLFormElement | null>;
}

/** A button can't be invalid, what it opens to choose from can. */
const asksForMore = '[aria-invalid="true"], button[data-wrong], :required:invalid';

function showFirstUnfinished(form: HTMLElement | null): void {
  const field = form?.querySelector<HTMLElement>(asksForMore);
  field?.focus({ preventScroll: true });
  field?.scrollIntoView({ block: 'center' });
}

/**
 * Nobody is corrected while still typing for the first time: an error shows when the field is left, and once it showed,
 * every key press checks again. What the server refused stands at its field until that is changed.
 */
export function useForm<Values extends object>({
  start,
  values: given,
  onChange,
  checks = {},
  unfinished = {},
  send,
  isReusable = false,
  refusals,
}: FormPlan<Values>): FormControl<Values> {
  const { message } = useTexts();
  const [own, setOwn] = useState(() => (given ?? start) as Values);
  const [checked, setChecked] = useState<ReadonlySet<keyof Values>>(new Set());
  const [typed, setTyped] = useState<keyof Values>();
  const [refused, setRefused] = useState<FieldTexts<Values>>({});
  const [isBusy, setBusy] = useState(false);
  const [failedTries, setFailedTries] = useState(0);
  const isClosed = useRef(false);
  const ref = useRef<HTMLFormElement>(null);
  const values = given ?? own;
  // Several fields may change before the next render.
  const latest = useRef(values);
  latest.current = values;

  useEffect(() => {
    if (failedTries > 0) showFirstUnfinished(ref.current);
  }, [failedTries]);

  // Where the form was, the next page may have a button under the finger of a double tap.
  useEffect(
    () => () => {
      if (isClosed.current) guardSecondTap();
    },
    [],
  );

  const names = keysOf(values);
  const errorOf = (name: keyof Values, of = values): string | undefined => checks[name]?.(of[name], of);
  const isToldOf = (name: keyof Values): boolean => {
    const mayBecomeRight = unfinished[name];
    return mayBecomeRight ? name !== typed || !mayBecomeRight(values[name], values) : checked.has(name);
  };

  const change = (patch: Partial<Values>): void => {
    const next = { ...latest.current, ...patch };
    latest.current = next;
    if (!given) setOwn(next);
    setRefused((texts) => {
      const changed = Object.keys(patch).filter((name) => texts[name as keyof Values]);
      return changed.length > 0 ? { ...texts, ...Object.fromEntries(changed.map((name) => [name, undefined])) } : texts;
    });
    onChange?.(patch, next);
  };

  const refuse = (error: unknown): void => {
    const failure = mapErrorToFailure(error);
    const told = Object.entries(refusals?.(error, latest.current) ?? {}).filter(([, text]) => text);
    const named = names.flatMap((name) => {
      const text = failure.fields.get(name);
      return text ? [[name, message(text)] as const] : [];
    });
    const texts = Object.fromEntries([...named, ...told]) as FieldTexts<Values>;
    if (Object.keys(texts).length === 0) {
      toasts.fail(failure);
      return;
    }
    setRefused(texts);
    setFailedTries((tries) => tries + 1);
  };

  const submit = async (event?: FormEvent): Promise<void> => {
    event?.preventDefault();
    if (isClosed.current) return;
    const isWaiting = (event?.nativeEvent as SubmitEvent | undefined)?.submitter?.getAttribute('aria-disabled') === 'true';
    const isWrong = isWaiting || names.some((name) => errorOf(name, latest.current) !== undefined);
    // What the server refuses is typed anew in peace.
    setChecked(new Set(isWrong ? names : []));
    setTyped(undefined);
    if (isWrong) {
      setFailedTries((tries) => tries + 1);
      return;
    }
    const reopen = (): void => {
      isClosed.current = false;
      setBusy(false);
    };
    isClosed.current = true;
    setBusy(true);
    setRefused({});
    try {
      await send(latest.current);
      if (isReusable) reopen();
    } catch (error) {
      reopen();
      if (!(error instanceof SubmitCancelled)) refuse(error);
    }
  };

  return {
    values,
    change,
    isBusy,
    submit,
    ref,
    field: (name) => ({
      name,
      value: values[name],
      onChange: (value) => {
        setTyped(name);
        change({ [name]: value } as unknown as Partial<Values>);
      },
      error: refused[name] ?? (isToldOf(name) ? errorOf(name) : undefined),
      onFocus: () => {
        if (checked.has(name) && errorOf(name) === undefined) setChecked((all) => new Set([...all].filter((each) => each !== name)));
      },
      onBlur: () => {
        // Whoever looks something up in another app has not left the field.
        if (!document.hasFocus()) return;
        setTyped(undefined);
        setChecked((all) => (all.has(name) ? all : new Set([...all, name])));
      },
    }),
  };
}
