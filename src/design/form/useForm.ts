import { type FormEvent, type RefObject, useEffect, useRef, useState } from 'react';
import { type AppException, type L10NMessage, mapErrorToFailure, SubmitCancelled } from '../../core/failures';
import { isEqual } from '../../core/isEqual';
import { keysOf } from '../../core/keysOf';
import { useTexts } from '../../l10n/useTexts';
import { toasts } from '../feedback/toasts';
import { guardSecondTap } from '../layers/guardSecondTap';
import { type FieldRules, useFieldChecks } from './useFieldChecks';
import { type FormDraft, useFormDraft } from './useFormDraft';
import { useSubmitOnce } from './useSubmitOnce';

type FieldMessages<Values> = { readonly [Name in keyof Values]?: L10NMessage | undefined };

/** A refused submit, with the errors of the fields that have not been changed since. */
interface Refusal<Values> {
  readonly failure: AppException;
  readonly fields: FieldMessages<Values>;
  /** What was refused. */
  readonly values: Values;
}

interface FormPlan<Values> extends FieldRules<Values> {
  /** Initial values. A form whose values are kept elsewhere passes the current ones as `values` instead. */
  readonly start?: Values;
  readonly values?: Values;
  /** Called on every change: to keep the input for later, or to update `values`. */
  readonly onChange?: (change: Partial<Values>, values: Values) => void;
  /**
   * Submits the values. Once it has resolved, the form accepts no further submit. A submit that changed nothing throws
   * `SubmitCancelled`; any other error is shown, and the user can retry.
   */
  readonly send: (values: Values) => unknown;
  /** The page stays after a successful submit and may submit again. A second tap counts right after a refusal, as on a number pad. */
  readonly isReusable?: boolean;
  /** Maps an error to field errors. Errors keyed by field name are mapped automatically. */
  readonly refusals?: (error: unknown, values: Values) => FieldMessages<Values> | undefined;
  /** Keeps the input through a reload or a visit to another page, until the form succeeds. */
  readonly draft?: FormDraft<Values>;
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
  /** Why the last submit was refused, as long as a field shows it. */
  readonly failure: AppException | undefined;
  /** Removes the errors of a refused submit. Those of a changed field go by themselves. */
  readonly forgive: () => void;
  /** Submits valid values; otherwise shows the errors and scrolls to the first one. */
  readonly submit: (event?: FormEvent) => Promise<void>;
  readonly ref: RefObject<HTMLFormElement | null>;
}

/** A button cannot be invalid, but what it opens to choose from can. */
const wrongField =
  '[aria-invalid="true"], button[data-wrong], [aria-required="true"]:is([type="checkbox"]:not(:checked), :placeholder-shown)';

function focusFirstWrong(form: HTMLElement | null): void {
  const field = form?.querySelector<HTMLElement>(wrongField);
  field?.focus({ preventScroll: true });
  field?.scrollIntoView({ block: 'center' });
}

/** The values of a form, their checks and its submit. An error of the server stays at its field until that field is changed. */
export function useForm<Values extends object>({
  start,
  values: given,
  onChange,
  send,
  isReusable = false,
  refusals,
  draft,
  ...rules
}: FormPlan<Values>): FormControl<Values> {
  const { message } = useTexts();
  const [own, setOwn] = useState(() => (given ?? start) as Values);
  const [refused, setRefused] = useState<Refusal<Values>>();
  const [failedTries, setFailedTries] = useState(0);
  const ref = useRef<HTMLFormElement>(null);
  const values = given ?? own;
  // Several fields may change before the next render.
  const latest = useRef(values);
  latest.current = values;
  const checks = useFieldChecks(values, rules);
  const submission = useSubmitOnce(isReusable);

  // Values that are kept elsewhere also change without `change`.
  const refusedFields = Object.entries<L10NMessage | undefined>(refused?.fields ?? {}) as [keyof Values, L10NMessage][];
  const unchanged = refusedFields.filter(([name]) => isEqual(refused?.values[name], values[name]));
  if (refused && unchanged.length < refusedFields.length) {
    setRefused(unchanged.length === 0 ? undefined : { ...refused, fields: Object.fromEntries(unchanged) as FieldMessages<Values> });
  }

  useEffect(() => {
    if (failedTries > 0) focusFirstWrong(ref.current);
  }, [failedTries]);

  const change = (patch: Partial<Values>): void => {
    const next = { ...latest.current, ...patch };
    latest.current = next;
    if (!given) setOwn(next);
    if (!submission.isClosed()) stored.save(next);
    onChange?.(patch, next);
  };
  const stored = useFormDraft(draft, change);

  const refuse = (error: unknown): void => {
    // A second tap on the same button would confirm what nobody has read, such as a new price. On a number pad it is the next digit.
    if (!isReusable) guardSecondTap();
    const failure = mapErrorToFailure(error);
    const mapped = refusals?.(error, latest.current);
    const fields = Object.fromEntries(
      keysOf(values).flatMap((name) => {
        const text = mapped?.[name] ?? failure.fields.get(name);
        return text ? [[name, text]] : [];
      }),
    ) as FieldMessages<Values>;
    if (Object.keys(fields).length === 0) {
      toasts.fail(failure);
      return;
    }
    setRefused({ failure, fields, values: latest.current });
    setFailedTries((tries) => tries + 1);
  };

  const submit = async (event?: FormEvent): Promise<void> => {
    event?.preventDefault();
    if (submission.isClosed()) return;
    const isWaiting = (event?.nativeEvent as SubmitEvent | undefined)?.submitter?.getAttribute('aria-disabled') === 'true';
    const isWrong = isWaiting || checks.isWrong(latest.current);
    checks.show(latest.current);
    if (isWrong) {
      setFailedTries((tries) => tries + 1);
      return;
    }
    setRefused(undefined);
    if (draft?.endsOnSubmit) stored.clear();
    const failed = await submission.run(() => send(latest.current));
    if (!failed) {
      stored.clear();
      checks.forget();
    } else if (!(failed.error instanceof SubmitCancelled)) refuse(failed.error);
  };

  const errorOf = (name: keyof Values): string | undefined => {
    const refusal = refused?.fields[name];
    return refusal ? message(refusal) : checks.visibleError(name);
  };

  return {
    values,
    change,
    isBusy: submission.isBusy,
    failure: refused?.failure,
    forgive: () => setRefused(undefined),
    submit,
    ref,
    field: (name) => ({
      name,
      value: values[name],
      onChange: (value) => {
        checks.onType(name);
        change({ [name]: value } as unknown as Partial<Values>);
      },
      error: errorOf(name),
      onFocus: () => checks.onFocus(name),
      onBlur: () => checks.onBlur(name),
    }),
  };
}
