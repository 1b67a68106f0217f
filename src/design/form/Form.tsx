import type { FormEvent, ReactNode } from 'react';
import { endTyping } from '../typing/endTyping';
import styles from './Form.module.css';
import type { FormControl } from './useForm';

interface Props<Values> {
  readonly form: FormControl<Values>;
  /** For what must not be sent by a slip: the keyboard's own key only ends the typing. */
  readonly isSentByButton?: boolean | undefined;
  /** Without it the form takes no place of its own: a whole page can stand in it. */
  readonly className?: string | undefined;
  readonly children: ReactNode;
}

/** A button of type `submit` and the keyboard's own key send it. */
export function Form<Values>({ form, isSentByButton, className, children }: Props<Values>) {
  const submit = (event: FormEvent): void => {
    const isPressed = (event.nativeEvent as SubmitEvent).submitter !== null;
    if (isSentByButton && !isPressed) event.preventDefault();
    else void form.submit(event);
  };
  return (
    <form
      ref={form.ref}
      className={className ?? styles.bare}
      onSubmit={submit}
      onKeyDown={isSentByButton ? endTyping : undefined}
      noValidate
    >
      {children}
    </form>
  );
}
