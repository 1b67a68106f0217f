import type { FormEvent, ReactNode } from 'react';
import type { FormControl } from './useForm';

interface Props<Values> {
  readonly form: FormControl<Values>;
  /** For what must not be sent by a slip: the keyboard's own key only ends the typing, and the button calls `form.submit()`. */
  readonly isSentByButton?: boolean | undefined;
  readonly className?: string | undefined;
  readonly children: ReactNode;
}

const keep = (event: FormEvent): void => event.preventDefault();

/** A button of type `submit` and the keyboard's own key send it. */
export function Form<Values>({ form, isSentByButton, className, children }: Props<Values>) {
  return (
    <form ref={form.ref} className={className} onSubmit={isSentByButton ? keep : form.submit} noValidate>
      {children}
    </form>
  );
}
