import type { ReactNode } from 'react';
import type { FormControl } from './useForm';

interface Props<Values> {
  readonly form: FormControl<Values>;
  readonly className?: string | undefined;
  readonly children: ReactNode;
}

/** A button of type `submit` and the keyboard's own key send it. */
export function Form<Values>({ form, className, children }: Props<Values>) {
  return (
    <form ref={form.ref} className={className} onSubmit={form.submit} noValidate>
      {children}
    </form>
  );
}
