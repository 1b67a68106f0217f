import type { FormEvent, ReactNode } from 'react';
import styles from './Form.module.css';
import type { FormControl } from './useForm';

interface Props<Values> {
  readonly form: FormControl<Values>;
  /** For what must not be sent by a slip: the keyboard's own key only ends the typing, and the button calls `form.submit()`. */
  readonly isSentByButton?: boolean | undefined;
  /** Without it the form takes no place of its own: a whole page can stand in it. */
  readonly className?: string | undefined;
  readonly children: ReactNode;
}

const keep = (event: FormEvent): void => event.preventDefault();

/** A button of type `submit` and the keyboard's own key send it. */
export function Form<Values>({ form, isSentByButton, className, children }: Props<Values>) {
  return (
    <form ref={form.ref} className={className ?? styles.bare} onSubmit={isSentByButton ? keep : form.submit} noValidate>
      {children}
    </form>
  );
}
