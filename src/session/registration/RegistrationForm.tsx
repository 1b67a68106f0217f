import type { ReactNode } from 'react';
import { Form } from '../../design/form/Form';
import { SubmitButton } from '../../design/form/SubmitButton';
import type { FormControl } from '../../design/form/useForm';
import { RegistrationScreen, type StepFrame } from './RegistrationScreen';

interface Props<Values> extends Omit<StepFrame, 'footer'> {
  readonly form: FormControl<Values>;
  /** Label of the submit button. */
  readonly submit: string;
  /** Something is missing. */
  readonly isWaiting?: boolean;
  /** Below the button. */
  readonly below?: ReactNode;
}

/** A step of the registration with its submit button. */
export function RegistrationForm<Values>({ form, submit, isWaiting, below, ...frame }: Props<Values>) {
  return (
    <Form isPage form={form}>
      <RegistrationScreen
        {...frame}
        footer={
          <>
            <SubmitButton isBusy={form.isBusy} isDisabled={isWaiting}>
              {submit}
            </SubmitButton>
            {below}
          </>
        }
      />
    </Form>
  );
}
