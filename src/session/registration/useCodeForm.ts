import { type FormControl, useForm } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import type { CodeHolder } from './codeHolder';
import { WrongValidationSmsCodeException } from './registrationFailures';

/** A wrong code stays, to be corrected. */
export function useCodeForm(holder: CodeHolder): FormControl<{ readonly code: string }> {
  const { t } = useTexts();
  return useForm({
    start: { code: '' },
    checks: { code: (typed) => (typed.trim() ? undefined : t('validation_code_empty_error')) },
    send: ({ code }) => holder.send({ type: 'SubmitVerificationCodeEvent', code: code.trim() }),
    refusals: (error) => (error instanceof WrongValidationSmsCodeException ? { code: t('validation_code_error') } : undefined),
  });
}
