import { useEffectEvent, useLayoutEffect } from 'react';
import { useDraft } from './useDraft';

export interface FormDraft<Values> {
  readonly name: string;
  /** Only fields without secrets: a draft is stored in the clear. */
  readonly fields: readonly (keyof Values)[];
  /**
   * For payments: the draft ends when the submit begins, not when it has succeeded. A payment that was interrupted by a reload must
   * not wait in the form to be sent again.
   */
  readonly endsOnSubmit?: boolean;
}

const pick = <Values extends object>(values: Partial<Values>, names: readonly (keyof Values)[]): Partial<Values> =>
  Object.fromEntries(names.filter((name) => name in values).map((name) => [name, values[name]])) as Partial<Values>;

/** Restores the stored input of a form when the form opens. */
export function useFormDraft<Values extends object>(draft: FormDraft<Values> | undefined, change: (stored: Partial<Values>) => void) {
  const { read, write, clear } = useDraft<Partial<Values>>(draft?.name ?? '');
  const restore = useEffectEvent(() => {
    const stored = draft && read();
    if (stored) change(pick(stored, draft.fields));
  });
  useLayoutEffect(() => restore(), []);
  return {
    save: (values: Values) => draft && write(pick(values, draft.fields)),
    clear: () => draft && clear(),
  };
}
