import type { L10NMessage } from '../../core/failures';
import { type FormControl, useForm } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import { useConfirmationCode } from '../pieces/useConfirmationCode';
import type { CodeHolder } from './codeHolder';
import { LeadEndedFailure, WrongValidationSmsCodeException } from './model/registrationFailures';

/** Also for an expired code, which the broker no longer tells apart. */
const wrongCode: L10NMessage = { l10NKey: 'validation_code_error', defaultValue: 'Validation code is not valid' };

interface CodeForm extends FormControl<{ readonly code: string }> {
  readonly resend: () => void;
}

/** Keeps a wrong code, so that the user can correct it. */
export function useCodeForm(holder: CodeHolder): CodeForm {
  const { t } = useTexts();
  const { read, isRefused, refuse, forget, errorOf } = useConfirmationCode(holder);
  const form = useForm({
    start: { code: '' },
    checks: {
      code: (typed) => {
        if (!read(typed)) return t('validation_code_empty_error');
        return isRefused(typed) ? t('validation_code_error') : undefined;
      },
    },
    send: ({ code }) => holder.send({ type: 'SubmitVerificationCodeEvent', code: read(code) }),
    refusals: (error, { code }) => {
      if (!(error instanceof WrongValidationSmsCodeException || error instanceof LeadEndedFailure)) return undefined;
      refuse(code);
      return { code: wrongCode };
    },
  });
  return {
    ...form,
    // No error on blur: users who request another code do not have one yet.
    field: (name) => ({ ...form.field(name), error: errorOf(form.field(name)), onBlur: () => undefined }),
    resend: () => {
      if (holder.isCodeUsedUp) form.change({ code: '' });
      forget();
      form.ref.current?.querySelector('input')?.focus();
      void holder.add({ type: 'ResendVerificationCodeEvent' });
    },
  };
}
