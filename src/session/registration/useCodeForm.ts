import { type FormControl, useForm } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import type { CodeHolder } from './codeHolder';
import { LeadEndedException, WrongValidationSmsCodeException } from './model/registrationFailures';

interface CodeForm extends FormControl<{ readonly code: string }> {
  readonly resend: () => void;
}

/** Keeps a wrong code, so that the user can correct it. */
export function useCodeForm(holder: CodeHolder): CodeForm {
  const { t } = useTexts();
  const form = useForm({
    start: { code: '' },
    checks: { code: (typed) => (typed.trim() ? undefined : t('validation_code_empty_error')) },
    send: ({ code }) => holder.send({ type: 'SubmitVerificationCodeEvent', code: code.trim() }),
    refusals: (error) =>
      error instanceof WrongValidationSmsCodeException || error instanceof LeadEndedException
        ? { code: t('validation_code_error') }
        : undefined,
  });
  return {
    ...form,
    // No error on blur: users who request another code do not have one yet.
    field: (name) => ({ ...form.field(name), onBlur: () => undefined }),
    resend: () => {
      form.ref.current?.querySelector('input')?.focus();
      void holder.add({ type: 'ResendVerificationCodeEvent' });
    },
  };
}
