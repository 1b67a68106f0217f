import type { FormEvent, ReactNode } from 'react';
import { endTyping } from '../typing/endTyping';
import styles from './Form.module.css';
import type { FormControl } from './useForm';

interface Props<Values> {
  readonly form: FormControl<Values>;
  /** For forms that must not be submitted by accident: the keyboard's submit key only closes the keyboard. */
  readonly isSentByButton?: boolean | undefined;
  /** Wraps a whole `Screen`, so that its footer can contain the submit button. Otherwise the form lays out its fields itself. */
  readonly isPage?: boolean | undefined;
  /** Replaces the form's own layout. */
  readonly className?: string | undefined;
  readonly children: ReactNode;
}

/** Submits on a `submit` button and on the keyboard's submit key. */
export function Form<Values>({ form, isSentByButton, isPage, className, children }: Props<Values>) {
  const submit = (event: FormEvent): void => {
    const isPressed = (event.nativeEvent as SubmitEvent).submitter !== null;
    if (isSentByButton && !isPressed) event.preventDefault();
    else void form.submit(event);
  };
  return (
    <form
      ref={form.ref}
      className={className ?? (isPage ? styles.page : styles.stack)}
      onSubmit={submit}
      onKeyDown={isSentByButton ? endTyping : undefined}
      noValidate
    >
      {children}
    </form>
  );
}
